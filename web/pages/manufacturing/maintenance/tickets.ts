/*
 * Finds the breakdowns still open by letting each repair, in the order given, close one at most.
 */
import { detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { isSameName } from '#contract/name-key.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const severities = vocabulary({
  stopped: ['Production stopped', 'Uzalishaji umesimama'],
  slowed: ['Running slowly', 'Inafanya kazi polepole'],
  minor: ['Minor', 'Ndogo'],
});

/** A repair mends one earlier breakdown of its machine: the one with the same issue, else the oldest. */
export function openBreakdowns(
  breakdowns: readonly ManufacturingAction[],
  fixes: readonly ManufacturingAction[],
): Set<ManufacturingAction> {
  const open = new Set(breakdowns);
  for (const fix of fixes) {
    const shares = (key: string) => (ticket: ManufacturingAction) =>
      isSameName(detailText(ticket.details, key), detailText(fix.details, key));
    // A repair at the very time of the breakdown still counts.
    const earlier = [...open].filter(({ createdAt }) => createdAt <= fix.createdAt).filter(shares('Equipment'));
    // With "belt" and then "motor" open on one machine, a "motor" repair closes the second; a
    // later "noise" repair matches neither and closes "belt".
    const mended = earlier.find(shares('Issue')) ?? earlier[0];
    if (mended) open.delete(mended);
  }
  return open;
}
