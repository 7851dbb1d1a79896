/*
 * Lists the collection cases with a status filter, and leads from a row to the case drawer or to
 * the form for logging an action. View draws the table from a list resource shared at module
 * level. The drawer and the forms are imported only when a user asks for them, which keeps them
 * out of the initial load of this screen.
 */
import { CASE_STATUSES, type CollectionCase } from '#contract/microfinance/loans/collection.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { statusLook, statusOptions } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { mfCan } from '../access.ts';
import { lendingData } from '../lending-data.ts';
import { LOAN_WORDS } from '../loans/loan-words.ts';
import { clientName, clientNumbers, clientsById, staffName } from '../names.ts';
import { CASE_WORDS, priorities } from './case-words.ts';

/**
 * Created once for the module, so leaving the screen and returning uses the same list object; View
 * calls useFresh on it when rendering.
 */
const cases = lendingData.list('GET /mf/collections/cases', 'cases?');

const dialogs = () => import('./case-dialogs.tsx');
/**
 * Serves both the row click and the row's own button. If forDialog yields no module, the optional
 * call does nothing.
 */
const viewCase = async ({ caseId }: CollectionCase) =>
  (await forDialog(import('./case-detail.tsx')))?.viewCollectionCase(caseId);
/**
 * Colours the amount and the days late by the same test. With 12 days the result is danger; with 0
 * or no value it is false and the cell gets no tone.
 */
const whileLate = ({ daysInArrears }: CollectionCase) => Boolean(daysInArrears) && 'danger';

/**
 * The follow_arrears permission is read once per render and decides on both the new case button
 * and the log action entry. Opening a case is offered without it.
 */
export function View() {
  useFresh(cases);
  const people = clientsById.value;
  const mayFollow = mfCan('follow_arrears');
  return (
    <Screen
      title={lang('Collections', 'Ukusanyaji')}
      mainAction={
        mayFollow && { label: lang('New case', 'Kesi mpya'), run: async () => void (await dialogs()).openNewCase() }
      }
    >
      <RecordList<CollectionCase>
        id="collections-cards"
        source={cases}
        rowKey={({ caseId }) => caseId}
        filters={[statusFilter(statusOptions(CASE_STATUSES))]}
        columns={[
          textColumn<CollectionCase>(LOAN_WORDS.client(), clientName, {
            strong: true,
            // The second line under the client name helps tell apart several cases of one client.
            // A case without a client id looks up an empty key, and one without an opening date
            // shows its creation date.
            detail: (one) =>
              dotted(
                clientNumbers(people.get(one.clientId ?? '')),
                one.caseNumber,
                one.loanNumber,
                formatCalendarDate(one.openedAt ?? one.createdAt),
              ),
          }),
          amountColumn(CASE_WORDS.inArrears(), (one) => one.arrearsAmount, { tone: whileLate }),
          numberColumn(CASE_WORDS.daysLate(), (one) => one.daysInArrears ?? 0, { tone: whileLate }),
          textColumn(CASE_WORDS.officer(), (one) => staffName(one.assignedOfficerUserId), { phone: 'hidden' }),
          badgeColumn(WORDS.status(), (one) => statusLook(one.status)),
          badgeColumn(CASE_WORDS.priority(), (one) => priorities.look(one.priority)),
        ]}
        onRowClick={viewCase}
        rowActions={(one) => [
          mayFollow && {
            label: CASE_WORDS.logAction(),
            // Passes the row's case with no saved action, so the form opens for logging a new one.
            run: async () => void (await forDialog(dialogs()))?.openActionForm(one),
          },
          { label: lang('Case', 'Kesi'), run: () => viewCase(one) },
        ]}
        empty={lang('No collection cases.', 'Hakuna kesi za ukusanyaji.')}
      />
    </Screen>
  );
}
