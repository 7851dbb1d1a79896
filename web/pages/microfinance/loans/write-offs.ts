/*
 * Words the question that tells a user which overdue loans a check would write off. The day limit
 * comes from the tenant settings, the loans from a reader the caller passes in, and toWriteOff
 * picks the ones affected.
 */
import { policyNumber } from '#contract/microfinance/lending-policy.ts';
import type { Loan } from '#contract/microfinance/loans/loan.ts';
import { toWriteOff } from '#contract/microfinance/loans/write-offs.ts';
import { sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { clientName } from '../names.ts';

/** A question must fit on a phone. */
const MOST_NAMED = 12;

/**
 * The sum covers all lost loans, not just the named ones. With 15 loans the text has 14 lines: the
 * statement, 12 names and "…and 3 more"; with exactly 12 the last line is left out.
 */
function textOf(lost: readonly Loan[], limit: number): string {
  if (lost.length === 0) return '';
  const names = lost.slice(0, MOST_NAMED).map((loan) => dotted(loan.loanNumber, clientName(loan)));
  const more = lost.length - names.length;
  const sum = formatMoney(sumBy(lost, (loan) => loan.outstandingPrincipal));
  const [mikopo, itafutwa] =
    lost.length === 1 ? ['Mkopo 1 uliochelewa', 'utafutwa'] : [`Mikopo ${lost.length} iliyochelewa`, 'itafutwa'];
  const told = lang(
    `${counted(lost.length, 'loan')} more than ${counted(limit, 'day')} late will be written off. Principal: ${sum}.`,
    `${mikopo} zaidi ya siku ${limit} ${itafutwa} kwenye vitabu. Mtaji: ${sum}.`,
  );
  return [told, ...names, more > 0 && lang(`…and ${more} more`, `…na ${more} zaidi`)].filter(Boolean).join('\n');
}

/** What a check of the arrears on this day would write off, as a question tells it. Empty for nothing. */
export async function lossesOn(day: string, readLoans: () => Promise<Result<Loan[]>>): Promise<Result<string>> {
  const settings = await tenantSettings.reload();
  if (!settings.ok) return settings;
  const limit = policyNumber(settings.data, 'mfAutoWriteoffDays');
  // A limit of zero or less means no automatic write-off, and the loans are then not read at all,
  // which is why they arrive as a function.
  return limit > 0 ? mapResult(await readLoans(), (all) => textOf(toWriteOff(all, day, limit), limit)) : succeed('');
}
