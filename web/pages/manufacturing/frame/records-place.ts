import { lang } from '#core/language.ts';
import { cachedBranches, getActiveBranchId } from '#core/session/active-location.ts';
import { branchOnPaper } from '#features/branch-select.tsx';

/** A plant's records are of all its branches, and only its stock is of the chosen one. Empty where none is chosen. */
export function recordsPlace(): string {
  if (!getActiveBranchId() || (cachedBranches.read() ?? []).length < 2) return '';
  return branchOnPaper('') || lang('All branches', 'Matawi yote');
}
