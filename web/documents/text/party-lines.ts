/**
 * Builds the address block of a party: free text becomes trimmed lines, and the place is added
 * when no line already says it. `partyAddressLines` works from the record alone, while
 * `arrangePartyLines` merges lines that are already assembled. Both compare whole lines without
 * regard to case, so `Plot 4` and `PLOT 4` count as one.
 */
const HOME_COUNTRY_PATTERN = /^(?:(?:the )?united republic of tanzania|tanzania(?:, united republic of)?|tza?)$/i;
const PARTY_LINES_MAX = 8;
const TAX_LINE = /^(?:TIN|VRN)\b/i;

type Typed = string | null | undefined;

export interface PartyAddress {
  address?: Typed;
  city?: Typed;
  town?: Typed;
  country?: Typed;
}

const sameText = (first: string, second: string) => first.toLowerCase() === second.toLowerCase();

export function splitPartyTextLines(text: Typed | Typed[]): string[] {
  return [text]
    .flat()
    .flatMap((entry) => (entry ?? '').split(/[\r\n]/))
    .map((line) => line.replaceAll(/[ \t]+/g, ' ').trim())
    .filter(Boolean);
}

/** A party at home shows its town alone; one abroad its town and country. */
export function partyPlaceLine(party: PartyAddress): string {
  const town = splitPartyTextLines(party.city || party.town).join(' ');
  const country = splitPartyTextLines(party.country).join(' ');
  // An empty country passes as abroad here, and the filter on the next line drops it. A city state
  // such as Singapore is named once.
  const isAbroad = !HOME_COUNTRY_PATTERN.test(country) && !sameText(country, town);
  return [town, isAbroad ? country : ''].filter(Boolean).join(', ');
}

export function partyAddressLines(party: PartyAddress | null | undefined, address?: Typed): string[] {
  const streetLines = splitPartyTextLines(address || party?.address);
  const place = partyPlaceLine(party ?? {});
  const needsPlace = place && !streetLines.some((line) => sameText(line, place));
  return needsPlace ? [...streetLines, place] : streetLines;
}

/** Merges what a page assembled with what the party's record adds: no repeats, tax numbers last. */
export function arrangePartyLines(lines: Typed[], place: string, streetLines: string[], name: string): string[] {
  const distinct: string[] = [];
  const isNew = (line: string) => ![name, ...distinct].some((kept) => sameText(kept, line));
  for (const line of splitPartyTextLines(lines)) {
    if (isNew(line)) distinct.push(line);
  }

  const others = distinct.filter((line) => !TAX_LINE.test(line));
  if (place && isNew(place)) {
    // For `Plot 4`, `0712` with street `Plot 4` the index is 0, so the place goes in at 1. Without
    // a matching street line it ends the list, still ahead of the tax numbers.
    const lastStreet = others.findLastIndex((line) => streetLines.some((street) => sameText(street, line)));
    others.splice(lastStreet < 0 ? others.length : lastStreet + 1, 0, place);
  }
  return [...others, ...distinct.filter((line) => TAX_LINE.test(line))].slice(0, PARTY_LINES_MAX);
}
