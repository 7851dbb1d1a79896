import type { PickerQuery } from '#contract/microfinance/clients/borrower-requests.ts';
import { searchedPhone } from '#contract/phone-number.ts';
import { type Result, succeed } from '#core/requests/request.ts';

const MOST_MATCHES = 50;
const MOST_FILTERED = 500;

interface Searchable<Row> {
  ask: (query: PickerQuery) => Promise<Result<Row[]>>;
  /** The records that the page already holds. */
  held: readonly Row[];
  textsOf: (row: Row) => (string | null | undefined)[];
}

/** Servers differ in the query key that they search by, so both are tried before the page searches by itself. */
export async function searchRecords<Row>(
  typed: string,
  { ask, held, textsOf }: Searchable<Row>,
): Promise<Result<Row[]>> {
  // The number of an identity card may begin like a phone number, so what was typed is tried as well.
  const texts = [...new Set([searchedPhone(typed), typed.trim()])];
  const found = (result: Result<Row[]>) => result.ok && result.data.length > 0;
  const matching = (rows: readonly Row[]) =>
    rows.filter((row) => {
      const known = textsOf(row).join(' ').toLowerCase();
      return texts.some((text) => known.includes(text.toLowerCase()));
    });

  const [first = ''] = texts;
  let result = await ask({ limit: MOST_MATCHES, search: first });
  for (const query of texts.flatMap((text) => [{ search: text }, { q: text }]).slice(1)) {
    if (found(result) || !first) break;
    result = await ask({ limit: MOST_MATCHES, ...query });
  }
  if (!found(result) && first) {
    result = await ask({ limit: MOST_FILTERED });
    if (result.ok) result = succeed(matching(result.data));
  }
  if (found(result)) return result;
  const inHand = matching(held);
  return inHand.length > 0 ? succeed(inHand) : result;
}

/** What was typed into a client picker, as the first values of a new client. */
export function clientFromTyped(typed: string): { phoneNumber?: string; firstName?: string; lastName?: string } {
  const text = typed.trim();
  if (/^\+?[\d ]{7,}$/.test(text)) return { phoneNumber: text.replaceAll(' ', '') };
  const [firstName, ...rest] = text.split(/\s+/);
  return { ...(firstName && { firstName }), ...(rest.length > 0 && { lastName: rest.join(' ') }) };
}
