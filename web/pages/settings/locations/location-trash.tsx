/*
 * Lists deleted locations and restores them after a confirmation that says whether their records
 * come back too. A row opens `RestoreDialog` with its trash entry, and the dialog posts the
 * restore. Success closes it with a toast, an ordinary refusal goes back to the form as text, and
 * a refusal showing that the entry is out of date closes the dialog and reads the lists again. The
 * forecast in the dialog comes from the entry, whereas the final toast follows the server's
 * answer, so the two may differ.
 */
import type { TrashEntry } from '#contract/company/location-trash.ts';
import { TRASH_DAYS } from '#contract/trash-days.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { companyInQuery } from '#core/session/company-data.ts';
import { kindLabel } from '#features/location-kind.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { TrashList } from '#widgets/trash-list.tsx';
import { heldText } from './held-text.ts';
import { locationTrash, reloadLocations } from './location-requests.ts';
import { locationError } from './location-rules.ts';

/**
 * Refusals which mean that the list on screen no longer matches the server. Trying again from the
 * same dialog would send the same stale entry, so these close it.
 */
const OUT_OF_DATE = new Set(['location_changed', 'not_in_trash', 'location_already_exists']);

/**
 * Names where the records went. The branch name is passed only when a branch was deleted; for a
 * shop that argument is false and the destination shop alone is named.
 */
function destinationOf({ kind, destinationBranchName, destinationWarehouseName }: TrashEntry): string {
  return dotted(kind === 'branch' && destinationBranchName, destinationWarehouseName);
}

function RestoreDialog({ entry, close }: { entry: TrashEntry; close: () => void }) {
  const form = useForm({
    initial: {},
    // Has three outcomes: the result itself on success, a message when the user can stay in the
    // dialog, and undefined when the failure has already been dealt with here.
    async submit() {
      const result = await companyInQuery.call('POST /tenants/branches/trash/:trashId/restore', {
        params: entry,
        body: {},
      });
      if (result.ok) return result;
      const message = locationError(
        result,
        lang('Could not restore it. Nothing was changed.', 'Imeshindikana kurejesha. Hakuna kilichobadilishwa.'),
      );
      // A refusal such as `restore_branch_in_trash` is not in the set, so its message is returned
      // and the dialog stays open. A failure without a code is looked up as an empty string and
      // takes the same way.
      if (!OUT_OF_DATE.has(result.data.error ?? '')) return message;
      close();
      reloadLocations();
      // The dialog that would have shown the message is closed by now, so it goes out as a toast.
      toast(message, 'error');
      return undefined;
    },
    // The name in the answer wins over the entry's, which is used only when the answer has none.
    onSaved({ name = entry.name, dataReturns }) {
      close();
      const outcome =
        dataReturns === false
          ? lang(' restored. Its records stayed where they are.', ' imerejeshwa. Kumbukumbu zake zimebaki zilipo.')
          : lang(' restored with its records.', ' imerejeshwa pamoja na kumbukumbu zake.');
      toast(`"${name}"${outcome}`);
    },
  });
  const place = destinationOf(entry);

  return (
    <FormDialog
      id="loc-restore-modal"
      form={form}
      size="small"
      title={lang(`Restore "${entry.name}"`, `Rejesha "${entry.name}"`)}
      submitLabel={WORDS.restore()}
      busyLabel={lang('Restoring…', 'Inarejesha…')}
    >
      {entry.dataReturns === false ? (
        <Notice tone="warning">
          {lang(
            `Its stock or documents have been used under ${place} since, so they stay there and it comes back empty.`,
            `Bidhaa au hati zake zimeshatumika chini ya ${place}, hivyo zitabaki huko na itarejea ikiwa tupu.`,
          )}
        </Notice>
      ) : (
        <p>
          {lang(`What was moved to ${place} comes back with it.`, `Kilichohamishiwa ${place} kitarejea pamoja nayo.`)}
        </p>
      )}
    </FormDialog>
  );
}

/** Out of sight until something has been deleted. */
export function LocationTrash() {
  // Stays hidden while loading, so the section does not flash up for a company with an empty
  // trash. After a failed load without data the length is undefined, not 0, so the list is still
  // drawn.
  if (locationTrash.state.value.status === 'loading' || locationTrash.data?.length === 0) return null;
  return (
    <TrashList<TrashEntry>
      id="loc-trash"
      title={WORDS.trash()}
      source={locationTrash}
      rowKey={(entry) => entry.trashId}
      columns={[
        {
          header: WORDS.name(),
          strong: true,
          cell: ({ name, kind, shopKind }) => (
            <Row>
              {name}
              <Badge>{kind === 'branch' ? WORDS.branch() : kindLabel(shopKind)}</Badge>
            </Row>
          ),
          detail: ({ branchName }) => branchName && lang(`in ${branchName}`, `ndani ya ${branchName}`),
        },
        textColumn(lang('Records moved to', 'Kumbukumbu zilihamishiwa'), destinationOf, {
          detail: (entry) => heldText(entry.summary),
        }),
      ]}
      deletedAt={(entry) => entry.deletedAt}
      deletedBy={({ deletedByName }) => deletedByName && lang(`by ${deletedByName}`, `na ${deletedByName}`)}
      keptDays={TRASH_DAYS}
      restore={(entry) => void openDialog((close) => <RestoreDialog entry={entry} close={close} />)}
    />
  );
}
