type Texts<Name extends string> = Partial<Record<Name, string | undefined>>;

/**
 * The texts that a request carries: those filled in, and in an edit those that were emptied, since a field that is left
 * out keeps its stored value.
 */
export function textsToSend<Name extends string>(
  typed: Record<Name, string>,
  stored: NoInfer<Texts<Name>> = {},
): Partial<Record<Name, string>> {
  const sent: Partial<Record<Name, string>> = {};
  for (const name in typed) {
    const text = typed[name].trim();
    if (text || stored[name]) sent[name] = text;
  }
  return sent;
}
