import { cachedBranches, getActiveBranchId } from './active-location.ts';

/** Whether lists hold the whole company's records: no branch is chosen, or it has but one. */
export const seesWholeCompany = (): boolean => !getActiveBranchId() || (cachedBranches.read() ?? []).length < 2;
