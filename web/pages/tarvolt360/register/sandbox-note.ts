/** A result's words, followed by the note of a stand-in service when one answered. */
export const withSandboxNote = (text: string, { sandboxNote }: { sandboxNote?: string }) =>
  sandboxNote ? `${text} — ${sandboxNote}` : text;
