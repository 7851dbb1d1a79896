/*
 * Shows one collection case in a drawer, together with its loan and the actions logged on it.
 * viewCollectionCase opens the dialog, CaseDrawer fetches the case by id, and describe turns that
 * single reply into the header, buttons, summary and timeline. The buttons pass the fetched record
 * on to the forms in case-dialogs, so those forms start from what the drawer last loaded. Buttons
 * that change something depend on the follow_arrears permission, while viewing the loan does not.
 */
import type { CollectionAction } from '#contract/microfinance/loans/collection.ts';
import type { Loan } from '#contract/microfinance/loans/loan.ts';
import { formatPhone } from '#contract/phone-number.ts';
import type { ReplyOf } from '#contract/requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { statusLook } from '#features/microfinance/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { Timeline } from '#ui/display/timeline.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { mfCan } from '../access.ts';
import { lendingData } from '../lending-data.ts';
import { LOAN_WORDS } from '../loans/loan-words.ts';
import { clientName, staffName } from '../names.ts';
import { changeCase, openActionForm, recordPromise } from './case-dialogs.tsx';
import { actionTypes, CASE_WORDS, priorities } from './case-words.ts';

/**
 * The third item of each entry is the tone that LastPromise hands to its Notice, so a broken
 * promise stands out from a pending or kept one.
 */
const promiseStates = vocabulary({
  pending: ['Promise to pay', 'Ahadi ya kulipa', 'warning'],
  kept: ['Promise kept', 'Ahadi imetimizwa', 'success'],
  broken: ['Promise broken', 'Ahadi imevunjwa', 'danger'],
});

/**
 * The promise is read from the loan and not from the case, so the notice shows the one promise the
 * loan carries. A loan without a promise status renders nothing, which leaves the summary with
 * just its facts.
 */
function LastPromise({ loan }: { loan: Loan }) {
  if (!loan.ptpStatus) return null;
  const { label, tone } = promiseStates.look(loan.ptpStatus);
  return (
    <Notice tone={tone}>{dotted(label, formatMoney(loan.ptpAmount), formatCalendarDate(loan.promiseToPayAt))}</Notice>
  );
}

/**
 * Body of one timeline entry. Outcome, contact and follow-up lines appear only when they have
 * something to say, and the edit button needs the same permission as logging an action.
 */
function ActionNotes({ action, onEdit }: { action: CollectionAction; onEdit: () => unknown }) {
  const contact = dotted(action.contactPerson, action.contactPhone);
  // When neither a date nor notes were given, the line falls back to a plain yes, so a required
  // follow-up is still visible without details.
  const followUp = dotted(formatCalendarDate(action.followUpDate), action.followUpNotes) || WORDS.yes();
  return (
    <Stack gap="tight" align="start">
      <Text block>{action.description}</Text>
      {action.outcome && <Text block>{`${lang('Outcome', 'Matokeo')}: ${action.outcome}`}</Text>}
      {contact && <Text>{contact}</Text>}
      {action.followUpRequired && <Text tone="warning">{`${lang('Follow-up', 'Ufuatiliaji')}: ${followUp}`}</Text>}
      {mfCan('follow_arrears') && (
        <Button variant="link" size="small" onClick={() => void onEdit()}>
          {WORDS.edit()}
        </Button>
      )}
    </Stack>
  );
}

/**
 * Maps the reply to what RecordDrawer displays. A reply without actions counts as an empty list,
 * giving a tab count of 0 and the empty state in place of a timeline. Entries keep the order in
 * which the reply lists them. A button whose condition is false leaves a false value in the
 * actions array instead of an object.
 */
function describe({ case: record, loan, actions = [] }: ReplyOf<'GET /mf/collections/cases/:caseId'>): RecordLook {
  const mayFollow = mfCan('follow_arrears');
  const entries = actions.map((action) => ({
    title: actionTypes.label(action.actionType),
    time: dotted(formatCalendarDate(action.actionDate), staffName(action.performedByUserId)),
    detail: <ActionNotes action={action} onEdit={() => openActionForm(record, action)} />,
  }));
  // The loan screen is imported only when the button is pressed. The optional call means nothing
  // opens if forDialog yields no module.
  const viewLoan = async () => (await forDialog(import('../loans/loan-detail.tsx')))?.viewLoan(loan.loanId);
  return {
    name: clientName(record),
    description: dotted(record.caseNumber, record.loanNumber, formatPhone(loan.clientPhone)),
    badge: statusLook(record.status),
    actions: [
      mayFollow && { label: CASE_WORDS.logAction(), run: () => void openActionForm(record) },
      mayFollow &&
        record.status !== 'resolved' && {
          label: lang('Record a promise to pay', 'Rekodi ahadi ya kulipa'),
          // The form starts with the amount the loan has due now, not with the arrears stored on
          // the case. This button is withheld once the case is resolved, whereas logging an action
          // and changing the case stay possible.
          run: () => void recordPromise(record, loan.dueNowAmount),
        },
      mayFollow && {
        label: lang('Change status or officer', 'Badilisha hali au afisa'),
        run: () => void changeCase(record),
      },
      { label: lang('View loan', 'Angalia mkopo'), run: viewLoan },
    ],
    summary: (
      <Stack>
        <LastPromise loan={loan} />
        <Facts
          facts={[
            { label: CASE_WORDS.inArrears(), value: formatMoney(record.arrearsAmount), strong: true },
            { label: CASE_WORDS.daysLate(), value: record.daysInArrears ?? 0 },
            { label: LOAN_WORDS.outstanding(), value: formatMoney(loan.outstandingPrincipal) },
            { label: CASE_WORDS.priority(), value: priorities.label(record.priority) },
            { label: CASE_WORDS.officer(), value: staffName(record.assignedOfficerUserId) },
            { label: lang('Opened', 'Imefunguliwa'), value: formatCalendarDate(record.openedAt ?? record.createdAt) },
          ]}
        />
      </Stack>
    ),
    tabs: [
      {
        id: 'actions',
        label: lang('Actions', 'Vitendo'),
        count: actions.length,
        content:
          entries.length > 0 ? (
            <Timeline entries={entries} />
          ) : (
            <EmptyState compact>{lang('Nothing has been logged yet.', 'Bado hakuna kilichoandikwa.')}</EmptyState>
          ),
      },
    ],
  };
}

/**
 * useResource is a hook, so it has to run inside a component. That is why viewCollectionCase
 * renders this wrapper and does not load the case itself.
 */
function CaseDrawer({ caseId }: { caseId: string }) {
  const source = lendingData.useResource('GET /mf/collections/cases/:caseId', { params: { caseId }, bare: true });
  return <RecordDrawer kind={lang('Case', 'Kesi')} source={source} describe={describe} />;
}

export function viewCollectionCase(caseId: string): void {
  void openDialog(() => <CaseDrawer caseId={caseId} />);
}
