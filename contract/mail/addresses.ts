export interface ParsedAddress {
  name: string;
  email: string;
}

export function parseAddress(raw = ''): ParsedAddress {
  const text = raw.trim();
  const angled = /^(?:"([^"]*)"\s*|([^<]*))<([^<>]*)>$/.exec(text);
  if (angled) return { name: (angled[1] ?? angled[2] ?? '').trim(), email: (angled[3] ?? '').trim() };
  const email = text.split(/[\s<>]+/).find((run) => run.includes('@'));
  if (!email) return { name: text, email: '' };
  return { name: text.replace(email, '').replaceAll(/[<>"]/g, '').trim(), email };
}

/** Cuts at commas and semicolons, but not within a quoted name such as "Doe, Jane". */
export function splitAddressField(raw = ''): string[] {
  return (raw.match(/(?:"[^"]*"?|[^",;])+/g) ?? []).map((piece) => piece.trim()).filter(Boolean);
}

export function formatMailboxAddress(name: string, email: string): string {
  const [shown, address] = [name.replaceAll(/[\r\n]+/g, ' ').trim(), email.trim()];
  if (!address || !shown) return address;
  return /[\s,"]/.test(shown) ? `"${shown.replaceAll('"', '')}" <${address}>` : `${shown} <${address}>`;
}

/** What to call a party: the name, else the address. */
export function partyLabel(raw: string | undefined): string {
  const { name, email } = parseAddress(raw);
  return name || email;
}
