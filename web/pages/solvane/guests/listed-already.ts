import { nameKey } from '#contract/name-key.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { type Guest, type ImportRow, paidOf, pledgeOf } from '#contract/solvane/guest.ts';
import { correctionsOf, listedPhones, personKey, recogniseGuests } from '#contract/solvane/same-guest.ts';

export interface Match {
  row: ImportRow;
  guest: Guest;
  /** Name and number are the guest's. Else only one of them is, and a person must say whether it is the same guest. */
  isSure: boolean;
}

/** Who on a list may be a guest already. Each guest is one person of the list at most. */
export function listedAlready(known: readonly Guest[], rows: readonly ImportRow[]): Match[] {
  const correct = correctionsOf(known);
  const listed = rows.map((row) => {
    const [phone] = listedPhones(row.phone);
    return { row, person: correct({ fullName: row.fullName, phone: normalizePhone(phone) }) };
  });
  const sure = recogniseGuests(
    known,
    listed.map(({ person }) => person),
  );
  const free = new Set(known).difference(new Set(sure.values()));

  return listed.flatMap(({ row, person }) => {
    const found = sure.get(personKey(person));
    if (found) return { row, guest: found, isSure: true };
    const left = [...free];
    const guest =
      left.find(({ phone }) => phone && phone === person.phone) ??
      left.find(({ fullName }) => nameKey(fullName) === nameKey(person.fullName));
    if (!guest) return [];
    free.delete(guest);
    return { row, guest, isSure: false };
  });
}

/** A list only ever adds payments, so a sum that was corrected downwards in it is left for a person to correct. */
export const isLessThanRecorded = ({ row, guest }: Match) =>
  typeof row.amountPaidTzs === 'number' && row.amountPaidTzs < paidOf(guest);

/** Only the rest of the list's sum becomes a payment, as if the list counted what is recorded. */
export const isPartlyRecorded = ({ row, guest }: Match) =>
  typeof row.amountPaidTzs === 'number' && paidOf(guest) > 0 && row.amountPaidTzs > paidOf(guest);

/** The list's pledge replaces the one that is recorded, which may have been raised or corrected since. */
export const changesPledge = ({ row, guest }: Match) =>
  typeof row.pledgeAmountTzs === 'number' && pledgeOf(guest) > 0 && row.pledgeAmountTzs !== pledgeOf(guest);

/** A list with a name or number that was corrected since does not bring it back, though it may be right after all. */
export function keepsCorrection({ row, guest, isSure }: Match): boolean {
  const phone = normalizePhone(listedPhones(row.phone)[0]);
  return (
    isSure &&
    (nameKey(row.fullName) !== nameKey(guest.fullName) || Boolean(phone && guest.phone && phone !== guest.phone))
  );
}

/** The rows that share a name and not a number, where they make a new guest: namesakes, or one guest who stands twice. */
export function namesakesAmong(rows: readonly ImportRow[], listed: readonly Match[]): ImportRow[] {
  const known = new Set(listed.map(({ row }) => row));
  const phoneIn = (row: ImportRow) => normalizePhone(listedPhones(row.phone)[0]);
  return [...Map.groupBy(rows, ({ fullName }) => nameKey(fullName)).values()]
    .filter((same) => new Set(same.map(phoneIn)).size > 1 && same.some((row) => !known.has(row)))
    .flat();
}
