/*
 * Reads the farming records that a member may see into one object, together with the figures that
 * follow from them, and holds the helpers that write weights, amounts and lines of text. The
 * farmers are grouped by name and the intakes by contract once, when readScheme runs, and
 * shownName and stillExpected look into those groups. The object is therefore a snapshot: after a
 * record changes it has to be read again.
 */
import { inBoth } from '#contract/both-languages.ts';
import { type ListedWord, listedWord } from '#contract/farming/scheme-words.ts';
import { isRecoverable } from '#contract/farming/scheme.ts';
import { sumBy } from '#contract/money.ts';
import { nameKey } from '#contract/name-key.ts';
import { listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import {
  type ContractRecord,
  contracts,
  farmers,
  inputIssues,
  intakes,
  settlements,
  visits,
} from './scheme-records.ts';

export const grouped = (figure: number) => figure.toLocaleString('en-US', { maximumFractionDigits: 2 });
/**
 * Rounds to whole shillings before grouping, so 1234.5 is shown as “TSh 1,235”. grouped alone
 * keeps up to two decimals.
 */
export const shillings = (amount: number) => `TSh ${grouped(Math.round(amount))}`;
export const kilos = (weight = 0) => `${grouped(weight)} kg`;
/**
 * Parts that are false, undefined or empty drop out, so a caller can pass a condition with its
 * text and no stray separator is left.
 */
export const line = (...parts: (string | false | undefined)[]) => parts.filter(Boolean).join(' · ');

/** A listed word for readers of either language. Any other text stays. */
export function inEither(list: readonly ListedWord[], stored = ''): string {
  const [english, swahili] = list.find(([word]) => word === listedWord(list, stored)) ?? [];
  return english && swahili ? inBoth([english, swahili]) : stored;
}

/** All of a company's scheme that the member may see, read once for a reply. */
export function readScheme(context: MemberContext) {
  const inputs = inputIssues.list(context);
  // Void intakes are left out here, which is what makes stillExpected count their harvest as still
  // to come.
  const delivered = intakes.list(context, { status: { not: 'void' } });
  const byContract = Map.groupBy(delivered, ({ contractId }) => contractId);
  const known = farmers.list(context);
  const namesakes = Map.groupBy(known, ({ name }) => nameKey(name));
  return {
    farmers: known,
    /** A namesake's number stands beside the name. */
    shownName: ({ farmerId, farmerName }: { farmerId: string; farmerName: string }) =>
      (namesakes.get(nameKey(farmerName))?.length ?? 0) > 1 ? line(farmerName, farmerId) : farmerName,
    contracts: contracts.list(context),
    inputs,
    visits: visits.list(context),
    intakes: delivered,
    settlements: listInView(context, settlements),
    toRecover: sumBy(inputs.filter(isRecoverable), ({ cost, recovered }) => cost - recovered),
    // The gross weight counts, not the accepted one: 3,400 kg agreed and 226 kg delivered leave
    // 3,174 kg. A farmer who brings more than was agreed leaves 0, not a negative weight.
    stillExpected: ({ id, targetOutput }: ContractRecord) =>
      Math.max(0, targetOutput - sumBy(byContract.get(id) ?? [], (intake) => intake.grossWeight)),
  };
}

export type Scheme = ReturnType<typeof readScheme>;
