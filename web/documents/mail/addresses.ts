export const ADDRESS_SEPARATOR = /[,;\s]/;

export function isRecipientAddress(address: string): boolean {
  return /^[^\s@<>,;]+@[^\s@<>,;]+\.[^\s@<>,;.]{2,}$/.test(address);
}

/** Adds what was typed or pasted to a list: `"Asha M" <asha@x.tz>` gives the bare address, and repeats are dropped. */
export function addAddresses(list: string[], typed: string): string[] {
  const additions = typed
    .replaceAll(/(?:"[^"]*"\s*|[^,;<>@]*)<([^<>]*)>/g, (named, address: string, start: number) => {
      // What follows an `@` directly is the end of the address before, not this one's name.
      const endOfPrevious = typed[start - 1] === '@' ? /^[^\s<]*/.exec(named)?.[0] : '';
      return `${endOfPrevious} ${address} `;
    })
    .split(ADDRESS_SEPARATOR)
    .map((part) => part.replaceAll(/^['"]+|['"]+$/g, ''))
    .filter(Boolean);
  return [...list, ...additions].filter(
    (address, index, all) => all.findIndex((other) => other.toLowerCase() === address.toLowerCase()) === index,
  );
}

export function namedAddress(name: string | undefined, address: string | undefined): string {
  return [name || address, address && `<${address}>`].filter(Boolean).join(' ');
}
