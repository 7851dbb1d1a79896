import { lang } from '#core/language.ts';
import { cachedBranches, getActiveBranchId } from '#core/session/active-location.ts';
import { branchOnPaper } from '#features/branch-select.tsx';

/** A plant's records are of all its branches, and only its stock is of the chosen one. Empty where none is chosen. */
export const allBranches = () =>
  getActiveBranchId() && (cachedBranches.read() ?? []).length > 1 ? lang('All branches', 'Matawi yote') : '';

/** For what was sold and spent: whoever may use only some branches reads only theirs. */
export const tradePlace = () => allBranches() && (branchOnPaper('') || allBranches());
