/*
 * Shows the loan applications as a searchable table, with a button for a new one. The rows come
 * from the shared `applications` resource, and the names beside them are looked up in the client
 * and product data, so a row can be drawn from several sources. A click on a row opens the drawer
 * for that application, and the row menu puts the same view between the steps that move the
 * application on and the corrections. The form and the drawer are imported when they are first
 * asked for, not with the list.
 */
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { approvalLevels, termInWords, statusLook, statusOptions } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { mfCan } from '../access.ts';
import { applications } from '../lending-data.ts';
import { clientName, clientNumbers, clientsById, productName } from '../names.ts';
import { ResultCount } from '../result-count.tsx';
import { corrections, nextSteps } from './next-steps.ts';

/**
 * The drawer module loads on demand. When `forDialog` answers nothing, the optional chaining ends
 * the click without opening anything.
 */
const open = async (application: LoanApplication) =>
  (await forDialog(import('./application-view.tsx')))?.viewApplication(application);

/** Without the middle name, which people leave out when they search. */
const clientDetails = (client?: Client) =>
  client ? [`${client.firstName} ${client.lastName}`, client.phoneNumber] : [];

/**
 * The client map is read once per render and serves both the search text and the line under the
 * client's name. A client that is not in it adds no search words, because `clientDetails` turns
 * undefined into an empty list. The search covers the stored status as well as its label, so
 * either word finds the row. The filed date falls back to the creation date for an application
 * that has no submission date.
 */
export function View() {
  useFresh(applications);
  const people = clientsById.value;
  return (
    <Screen
      title={lang('Loan Applications', 'Maombi ya Mikopo')}
      mainAction={
        mfCan('manage_clients') && {
          label: lang('New application', 'Ombi jipya'),
          // `void` drops what `newApplication` returns, so `run` settles once the form was asked
          // to open.
          run: async () => void (await import('./application-form.tsx')).newApplication(),
        }
      }
    >
      <RecordList<LoanApplication>
        source={applications}
        rowKey={(application) => application.applicationId}
        filters={[
          statusFilter(
            statusOptions([
              'draft',
              'submitted',
              'under_appraisal',
              'appraised',
              'under_review',
              'approved',
              'disbursed',
              'rejected',
              'cancelled',
              'withdrawn',
            ]),
          ),
        ]}
        searchText={(application) => [
          application.applicationNumber,
          clientName(application),
          productName(application),
          application.applicationId,
          application.clientId,
          ...clientDetails(people.get(application.clientId)),
          application.status,
          statusLook(application.status).label,
          application.requestedAmount,
        ]}
        actions={(rows) => (
          <ResultCount shown={rows.length} total={applications.data?.length ?? 0} noun={['application', 'maombi']} />
        )}
        empty={lang('No loan applications yet.', 'Bado hakuna maombi ya mikopo.')}
        columns={[
          textColumn<LoanApplication>(lang('Client', 'Mteja'), clientName, {
            strong: true,
            // The lookup may give undefined, which `clientNumbers` is handed as it is.
            detail: ({ clientId, applicationNumber }) => dotted(applicationNumber, clientNumbers(people.get(clientId))),
          }),
          textColumn(WORDS.product(), productName, { phone: 'double' }),
          amountColumn(WORDS.amount(), (application) => application.requestedAmount, {
            // A missing unit counts as months, so a duration of 3 without a unit is worded as 3
            // months. The drawer uses the same default, and the two must stay equal.
            detail: ({ requestedDuration, requestedDurationUnit = 'months' }) =>
              termInWords(requestedDuration, requestedDurationUnit),
          }),
          textColumn(
            lang('Approval level', 'Ngazi ya idhini'),
            (application) => approvalLevels.label(application.requiredApprovalLevel),
            {
              phone: 'hidden',
            },
          ),
          dateColumn(
            lang('Filed', 'Liliwasilishwa'),
            (application) => application.submittedAt ?? application.createdAt,
            { phone: 'hidden' },
          ),
          badgeColumn(WORDS.status(), (application) => statusLook(application.status)),
        ]}
        onRowClick={open}
        rowActions={(application) => [
          ...nextSteps(application),
          { label: WORDS.view(), run: () => open(application) },
          ...corrections(application),
        ]}
      />
    </Screen>
  );
}
