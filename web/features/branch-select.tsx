import { cleanFileName } from '#contract/files/file-name.ts';
import { lang } from '#core/language.ts';
import { cachedBranches, getActiveBranchId } from '#core/session/active-location.ts';
import { branches } from '#core/session/locations.ts';
import { actor } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { FilterSelect } from '#ui/screen/filter-select.tsx';

/** The active branch; for a member who is held to some branches, the first of them; else empty, for all. */
export function startingBranchId(): string {
  const member = actor.value;
  return getActiveBranchId() || (member?.accessAllBranches === false && member.branchIds?.[0]) || '';
}

/** Headers that keep the top bar's branch and shop, which every request carries, from narrowing the answer. */
export const EVERY_BRANCH: Record<string, string> = { 'X-Active-Branch': '', 'X-Active-Warehouse': '' };

/** Asks for one branch; with an empty id, for every one that the member may see. */
export function inBranch(branchId: string) {
  return { query: { branchId }, headers: branchId ? undefined : EVERY_BRANCH };
}

/** The branch that a paper's figures are of, which it names beside its period. Empty for the whole company. */
export function branchOnPaper(branchId = getActiveBranchId()): string {
  const known = cachedBranches.read() ?? [];
  if (known.length < 2) return '';
  const own = actor.value?.accessAllBranches === false ? (actor.value.branchIds ?? []) : [];
  return known
    .filter((branch) => (branchId ? branch.branchId === branchId : own.includes(branch.branchId)))
    .map(({ name }) => name)
    .join(', ');
}

/** Names it in a file that has no heading: `balance-sheet-head-office-2026-12-31.csv`. */
export function stemOnPaper(stem: string, place = branchOnPaper()): string {
  return place
    ? `${stem}-${cleanFileName(place)
        .toLowerCase()
        .replaceAll(/[\s,]+/g, '-')}`
    : stem;
}

export const hasBranchChoice = () => (branches.data ?? []).length > 1;

interface BranchSelectProps {
  id: string;
  /** Empty for all branches. */
  value: string;
  onChange: (id: string) => void;
  /** One shop, offered before the branches. */
  shop?: { value: string; label: string } | undefined;
  nameOf?: ((branchName: string) => string) | undefined;
}

/** Narrows a screen to one of the member's branches. A company with a single branch sees no choice. */
export function BranchSelect({ shop, nameOf = String, ...props }: BranchSelectProps) {
  const seesAll = actor.value?.accessAllBranches !== false;
  if (!hasBranchChoice() && !shop) return null;

  const options = (branches.data ?? [])
    .filter(({ branchId }) => seesAll || actor.value?.branchIds?.includes(branchId))
    .map(({ branchId, name }) => ({ value: branchId, label: nameOf(name) }));
  const everyBranch = seesAll && hasBranchChoice() ? [{ value: '', label: lang('All Branches', 'Matawi Yote') }] : [];
  return (
    <FilterSelect {...props} label={WORDS.branch()} options={[...(shop ? [shop] : []), ...everyBranch, ...options]} />
  );
}
