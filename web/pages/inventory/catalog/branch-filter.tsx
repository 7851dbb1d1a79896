import { BranchSelect } from '#features/branch-select.tsx';
import { branchFilter, chooseBranch } from './inventory-data.ts';

export function BranchFilter() {
  return <BranchSelect id="invBranchFilter" value={branchFilter.value} onChange={chooseBranch} />;
}
