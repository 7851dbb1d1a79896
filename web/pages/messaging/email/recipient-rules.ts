export interface Recipient {
  email: string;
  name?: string | undefined;
  phone?: string | undefined;
}

/** Reads what is typed or pasted: addresses, or `Name <address>` as mail programs write them. Spaces do not separate. */
export function parseRecipients(text: string): Recipient[] {
  return text.split(/[,;\r\n\t]+/).map((piece) => {
    const [, name = '', email = piece] = /^(.*)<([^<>]+)>$/.exec(piece.trim()) ?? [];
    return { email, name: name.trim().replaceAll(/^["']|["']$/g, '') || undefined };
  });
}

/** An address that is listed already, in whatever letter case, only gains a name or a phone that it lacked. */
export function withRecipients(listed: readonly Recipient[], added: readonly Recipient[]): Recipient[] {
  const byAddress = new Map(listed.map((recipient) => [recipient.email.toLowerCase(), recipient]));
  for (const { email: typed, name, phone } of added) {
    const email = typed.trim().replaceAll(/^[<"']+|[>"']+$/g, '');
    const known = byAddress.get(email.toLowerCase());
    if (email)
      byAddress.set(email.toLowerCase(), {
        email: known?.email ?? email,
        name: known?.name || name,
        phone: known?.phone || phone,
      });
  }
  return [...byAddress.values()];
}
