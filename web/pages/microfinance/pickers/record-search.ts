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
  const text = searchedPhone(typed);
  const found = (result: Result<Row[]>) => result.ok && result.data.length > 0;
  const matching = (rows: readonly Row[]) =>
    rows.filter((row) => textsOf(row).join(' ').toLowerCase().includes(text.toLowerCase()));

  let result = await ask({ limit: MOST_MATCHES, search: text });
  if (!found(result) && text) result = await ask({ limit: MOST_MATCHES, q: text });
  if (!found(result) && text) {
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
