/*
 * Finds the id of the one stock location that a cell's text names, or throws a RowFault with a
 * message in the member's language. Without a list it lets through text that starts like an id.
 * With a list, the matches from locationsNamed decide, and anything but exactly one is a fault.
 */
import { lang } from '#core/language.ts';
import { RowFault } from '#features/item-import/rows-to-items.ts';
import { locationsNamed, type StockLocation } from '#features/stock-locations/location-rules.ts';

/** Without the list, a name cannot be checked; sent as it is, it would be taken for an id. */
export function placeNamed(text: string, locations: readonly StockLocation[] | undefined): string {
  if (!locations && /^(wh|branch)-/.test(text)) return text;
  if (!locations) {
    throw new RowFault(
      lang(
        `Could not check Location "${text}" against your shops just now — reload the page and import again.`,
        `Imeshindwa kuhakiki eneo "${text}" na maduka yako kwa sasa — pakia ukurasa upya kisha uingize tena.`,
      ),
    );
  }
  const matches = locationsNamed(locations, text);
  if (matches.length > 1) {
    // The message shows labels because the places may share a name, as two shops called "Duka" in
    // different branches do.
    const labels = matches.map(({ label }) => `"${label}"`).join(lang(' or ', ' au '));
    throw new RowFault(
      lang(
        `Location "${text}" could mean more than one place — write ${labels} (see the Locations sheet).`,
        `Eneo "${text}" linaweza kumaanisha zaidi ya sehemu moja — andika ${labels} (angalia laha ya Locations).`,
      ),
    );
  }
  if (matches[0]) return matches[0].id;
  throw new RowFault(
    lang(
      `Location "${text}" is not one of your shops or warehouses — copy one from the Locations sheet of the template.`,
      `Eneo "${text}" si duka wala ghala lako — nakili moja kutoka laha ya Locations ya kiolezo.`,
    ),
  );
}
