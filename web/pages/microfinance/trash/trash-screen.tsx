/*
 * Lists the microfinance records that were deleted, and lets a member bring one back or remove it
 * for good. View hands the shared trash list to TrashList, together with one handler for restoring
 * and one for purging. The two rights are checked at different moments: purging is withheld from
 * the whole table when the screen is drawn, while restoring is checked for the one item at the
 * moment it is asked for. Both handlers send their request through runRequest, with the item
 * itself filling in the path.
 */
import type { TrashItem } from '#contract/microfinance/office/office-records.ts';
import { TRASH_DAYS } from '#contract/trash-days.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { tenantId } from '#core/session/session-store.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { TrashList } from '#widgets/trash-list.tsx';
import { acting, mfCan } from '../access.ts';
import { recordKinds } from '../audit/record-kinds.ts';
import { errorAndReason, lendingData } from '../lending-data.ts';
import { staffName } from '../names.ts';

/**
 * The types offered by the filter, no more: the list that is read is not narrowed by them.
 */
const TRASHABLE = ['loan', 'application', 'client', 'group', 'product'];

const trash = lendingData.list('GET /mf/trash', 'items?');

async function restoreTrashItem(item: TrashItem): Promise<void> {
  // The right depends on the type of the row, so it can't be settled for the table as a whole. A
  // refusal returns before the question is asked, and nothing is sent.
  if (item.resourceType === 'loan' && !mfCan('delete_loan')) {
    return toast(
      lang('Only directors/owners can restore loans.', 'Mkurugenzi pekee ndiye anaweza kurejesha mikopo.'),
      'error',
    );
  }
  // The question is asked here, whereas the one for purging is given to TrashList as
  // `purgeQuestion`.
  await runRequest({
    confirm: {
      message: lang('Restore this item from Trash?', 'Rejesha kitu hiki kutoka Tupio?'),
      okText: WORDS.restore(),
    },
    // `:resourceType` and `:resourceId` are taken from the item, so a loan with id 17 goes to
    // /mf/trash/loan/17/restore.
    request: () =>
      lendingData.call('POST /mf/trash/:resourceType/:resourceId/restore', { params: item, body: acting() }),
    success: lang('Restored.', 'Kimerejeshwa.'),
    failure: errorAndReason(),
  });
}

/**
 * Asks nothing itself and sends the deletion as soon as it is called, so a new caller must ask
 * first.
 */
function purgeTrashItem(item: TrashItem) {
  return runRequest({
    request: () =>
      lendingData.call('DELETE /mf/trash/:resourceType/:resourceId', {
        params: item,
        body: { tenantId: tenantId(), ...acting() },
      }),
    success: lang('Permanently deleted.', 'Kimefutwa kabisa.'),
    failure: errorAndReason(),
  });
}

export function View() {
  useFresh(trash);
  // Built while rendering, so that the labels are looked up when the screen is drawn and not once
  // at load.
  const kinds = TRASHABLE.map((value) => ({ value, label: recordKinds.label(value) }));
  return (
    <Screen title={lang('Trash (30-day recycle bin)', 'Tupio (Siku 30 kabla ya kufutwa kabisa)')}>
      <TrashList<TrashItem>
        id="trash-table"
        source={trash}
        rowKey={({ resourceId }) => resourceId}
        filters={[
          {
            id: 'trash-filter',
            label: WORDS.type(),
            all: lang('All types', 'Aina zote'),
            options: kinds,
            // Must give the same keys as the `value` of the options, or choosing a type would
            // match no rows.
            value: (item) => item.resourceType,
          },
        ]}
        columns={[
          textColumn(lang('Record', 'Rekodi'), (item) => item.label ?? item.resourceId, { strong: true }),
          textColumn(WORDS.type(), (item) => recordKinds.label(item.resourceType)),
          textColumn(WORDS.reason(), (item) => item.reason),
        ]}
        deletedAt={(item) => item.createdAt}
        deletedBy={(item) => staffName(item.createdByUserId)}
        keptDays={TRASH_DAYS}
        restore={restoreTrashItem}
        purge={mfCan('purge_trash') ? purgeTrashItem : undefined}
        words={{
          purge: lang('Delete Permanently', 'Futa Kabisa'),
          purgeQuestion: lang(
            'PERMANENTLY DELETE? This cannot be undone.',
            'FUTA KABISA? Kitendo hiki hakiwezi kurejeshwa.',
          ),
        }}
      />
    </Screen>
  );
}
