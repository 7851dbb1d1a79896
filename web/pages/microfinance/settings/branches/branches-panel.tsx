/*
 * Lists the company's branches with a search, and lets the user add one, edit one or open its
 * profile. The rows come from the shared branches resource, which the edit form is also given.
 * Adding and editing use one dialog, told apart by whether editBranch receives a branch. A click
 * on a row and the profile action both go through viewProfile.
 */
import { Building2 } from 'lucide-preact';
import type { Branch } from '#contract/company/location.ts';
import { lang } from '#core/language.ts';
import { branches } from '#core/session/locations.ts';
import { BranchFields, branchValues, saveBranch } from '#features/branch-form.tsx';
import { statusLook } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';

/**
 * Imports the drawer only when a profile is asked for, and does nothing if forDialog gives no
 * module back.
 */
const viewProfile = async (branch: Branch) =>
  (await forDialog(import('./branch-profile.tsx')))?.viewBranchProfile(branch);

/**
 * Without a branch the dialog adds one; with a branch it edits that one. The title, button, first
 * values and success text all follow from this.
 */
function editBranch(branch?: Branch) {
  // A message listed under codes puts this opening in front itself, so a name already in use reads
  // "Error: That branch name is already used."
  const opening = lang('Error: ', 'Hitilafu: ');
  return openFormDialog({
    title: branch ? lang('Edit Branch', 'Hariri Tawi') : lang('Add Branch', 'Ongeza Tawi'),
    size: 'small',
    submitLabel: branch ? lang('Save Changes', 'Hifadhi Mabadiliko') : lang('Save Branch', 'Hifadhi Tawi'),
    initial: branchValues(branch),
    record: editedRecord(branches, 'branchId', branch, branchValues),
    // The original branch goes along with the typed values. It is undefined for a new branch,
    // which is what sets an addition apart from an edit.
    submit: (values) => saveBranch(values, branch),
    success: branch ? lang('Branch updated!', 'Tawi limesasishwa!') : lang('Branch saved!', 'Tawi limehifadhiwa!'),
    failure: {
      opening,
      codes: {
        branch_name_already_used:
          opening + lang('That branch name is already used.', 'Jina hili la tawi tayari linatumika.'),
      },
    },
    body: ({ fields }) => <BranchFields fields={fields} />,
  });
}

/**
 * The search also covers the branch id, which no column shows.
 */
export function BranchesPanel() {
  return (
    <RecordList<Branch>
      source={branches}
      rowKey={({ branchId }) => branchId}
      searchId="branch-search"
      searchText={(branch) => [branch.branchId, branch.name, branch.location, branch.managerEmail, branch.status]}
      moreActions={() => [{ label: lang('Add Branch', 'Ongeza Tawi'), icon: Building2, run: () => void editBranch() }]}
      columns={[
        textColumn(WORDS.branch(), (branch) => branch.name, { strong: true, detail: (branch) => branch.location }),
        textColumn(lang('Manager email', 'Barua pepe ya meneja'), (branch) => branch.managerEmail, { phone: 'wide' }),
        badgeColumn(WORDS.status(), (branch) => statusLook(branch.status ?? 'active')),
      ]}
      onRowClick={viewProfile}
      rowActions={(branch) => [
        { label: lang('Profile', 'Wasifu'), run: () => viewProfile(branch) },
        { label: WORDS.edit(), run: () => void editBranch(branch) },
      ]}
    />
  );
}
