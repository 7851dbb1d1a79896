/*
 * Sends HR's decisions on leave requests to the server and wraps them in the questions, form
 * dialogs and toasts that go with them. approveRequest and updateRequest are the bare calls:
 * single approval, bulk approval and the leave editor build on the first, and the editor also uses
 * the second. Both approval paths wait for leave balances and payroll runs before they ask
 * concernsText for warnings, and put those warnings into the confirmation. Rejecting and deleting
 * go through a form dialog instead, which makes the call itself.
 */
import type { LeaveRequest } from '#contract/hr-payroll/leave.ts';
import type { LeaveTerms } from '#contract/hr-payroll/time-requests.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { nameAndNumber } from '#features/hr/people.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { failedBecause } from '../common-words.ts';
import { payrollRuns } from '../payroll/payroll-data.ts';
import { concernsText, lateUnpaidText } from './days-left.ts';
import { isPending, leaveBalances, leaveDates, leaveRequests } from './leave-data.ts';

/**
 * A function and not a constant, so that the acting user is read at the moment of each call.
 * Approving and rejecting send it; updating and deleting do not.
 */
const reviewer = () => ({ reviewedByUserId: actingUserId() });

/**
 * Without terms the body names only the reviewer. The editor passes terms, so changed dates or
 * days and the approval travel in one call and cannot end up half done between two.
 */
export function approveRequest(request: LeaveRequest, terms?: LeaveTerms) {
  return hrData.call('POST /hr-payroll/leave-requests/:leaveRequestId/approve', {
    params: request,
    body: { ...reviewer(), ...terms },
  });
}

/**
 * Saves new terms without deciding on the request, which is why no reviewer goes along. The editor
 * uses it for approved leave and for a pending request that is to stay pending.
 */
export function updateRequest(request: LeaveRequest, terms: LeaveTerms) {
  return hrData.call('POST /hr-payroll/leave-requests/:leaveRequestId/update', {
    params: request,
    body: terms,
    updates: true,
  });
}

export async function approveLeaveItem(request: LeaveRequest) {
  // Must come before concernsText, which answers at once and is handed nothing but the request, so
  // it has no way to wait for balances or payroll runs.
  await Promise.all([leaveBalances.load(), payrollRuns.load()]);
  const concerns = concernsText(request);
  // When there are no concerns, the falsy value itself becomes confirm, so only a request with
  // something to warn about brings a question along.
  return runRequest({
    confirm: concerns && `${concerns} ${lang('Approve it all the same?', 'Idhinisha hata hivyo?')}`,
    request: () => approveRequest(request),
    success: lang('Leave request approved', 'Ombi la likizo limeidhinishwa'),
    failure: failedBecause(),
  });
}

/**
 * Approves every pending request after one common question. The list is fixed before that question
 * appears, so a request that comes in while the user is reading is neither counted nor approved.
 */
export async function approveAllLeave(): Promise<void> {
  // A list that has not loaded yet has no data and counts as empty here.
  const pending = leaveRequests.data?.filter(isPending) ?? [];
  if (pending.length === 0)
    return toast(lang('No pending leave requests', 'Hakuna maombi ya likizo yanayosubiri'), 'info');
  await Promise.all([leaveBalances.load(), payrollRuns.load()]);
  // flatMap drops the requests without concerns: of three pending requests with one concern
  // between them, the question is followed by a single line, headed by that person's name and
  // number.
  const concerns = pending.flatMap((request) => {
    const text = concernsText(request);
    return text ? [`${nameAndNumber(request)}: ${text}`] : [];
  });
  const question = lang(
    `Approve all ${pending.length} pending leave requests?`,
    `Idhinisha maombi yote ${pending.length} ya likizo yanayosubiri?`,
  );
  // Ends here on a refusal, before anything has been sent.
  if (!(await vxConfirm([question, ...concerns].join('\n')))) return;

  // The approvals go out together, not one after another. Each answer carries its own ok flag, so
  // a request that the server refuses is counted as not approved and the others still stand.
  const results = await writeInBulk(() => Promise.all(pending.map((request) => approveRequest(request))));
  // With five pending and four accepted, the toast says that four were approved and has the
  // warning tone; only five out of five gives the success tone.
  const approved = results.filter(({ ok }) => ok).length;
  toast(
    lang(`${counted(approved, 'leave request')} approved`, `Maombi ${approved} ya likizo yameidhinishwa`),
    approved < pending.length ? 'warning' : 'success',
  );
}

/** Also takes back an approval: the days then go back to the balance. */
export async function rejectLeaveItem(request: LeaveRequest) {
  // Taken once, before the dialog opens, so the payroll load and the warning below rest on the
  // same answer.
  const isApproved = request.status === 'approved';
  // Payroll runs matter only to the text about late unpaid leave, which is shown for approved
  // leave alone. A pending request therefore opens its dialog without this wait. If the load
  // yields nothing usable, no dialog opens.
  if (isApproved && !(await forDialog(payrollRuns.load()))) return undefined;
  return openFormDialog({
    title: lang('Reject Leave Request', 'Kataa Ombi la Likizo'),
    description: nameAndNumber(request),
    size: 'small',
    danger: true,
    submitLabel: WORDS.reject(),
    busyLabel: lang('Rejecting…', 'Inakataa…'),
    initial: { rejectionReason: '' },
    // The reason is optional: one made up of spaces is trimmed to nothing and sent as undefined,
    // not as blank text.
    submit: ({ rejectionReason }) =>
      hrData.call('POST /hr-payroll/leave-requests/:leaveRequestId/reject', {
        params: request,
        body: { ...reviewer(), rejectionReason: rejectionReason.trim() || undefined },
      }),
    failure: lang('Failed.', 'Imeshindwa.'),
    success: lang('Leave request rejected', 'Ombi la likizo limekataliwa'),
    // The notice appears only when an approval is being taken back, and names the days that
    // return: approved leave of 3 days says that 3 days are given back.
    body: ({ fields }) => (
      <>
        {isApproved && (
          <Notice tone="warning">
            {lang(
              `This leave is approved. Rejecting it gives back ${counted(request.days, 'day')}.`,
              `Likizo hii imeidhinishwa. Ukiikataa, siku ${request.days} zinarudishwa.`,
            )}{' '}
            {lateUnpaidText(request)}
          </Notice>
        )}
        <TextAreaField
          id="lrj-reason"
          label={WORDS.reason()}
          placeholder={lang('Optional reason shared with the employee', 'Sababu (si lazima) atakayoiona mfanyakazi')}
          field={fields.rejectionReason}
        />
      </>
    ),
  });
}

/**
 * A form dialog without fields, used as a confirmation that can show a server refusal in place.
 */
export function deleteLeaveItem(request: LeaveRequest) {
  return openFormDialog({
    title: lang('Delete leave request?', 'Futa ombi la likizo?'),
    description: nameAndNumber(request),
    size: 'small',
    danger: true,
    submitLabel: WORDS.delete(),
    busyLabel: lang('Deleting…', 'Inafuta…'),
    initial: {},
    // Gives back either the server's result or a text that explains one particular refusal.
    async submit() {
      const result = await hrData.call('POST /hr-payroll/leave-requests/:leaveRequestId/delete', { params: request });
      // The tables offer deletion only for requests that are not approved, but the row may be
      // older than a colleague's approval. That refusal gets its own explanation; other failures
      // pass through unchanged.
      const wasApprovedMeanwhile = !result.ok && result.data.error === 'leave_approved';
      return wasApprovedMeanwhile
        ? lang(
            'Approved leave cannot be deleted. Edit it instead.',
            'Likizo iliyoidhinishwa haiwezi kufutwa. Ihariri badala yake.',
          )
        : result;
    },
    success: lang('Leave request deleted', 'Ombi la likizo limefutwa'),
    // Repeats the days and dates so that the user can tell two requests of the same person apart
    // before one is removed.
    body: () => (
      <>
        <Text
          strong
        >{`${lang(`${request.days} days`, `Siku ${request.days}`)}, ${leaveDates(request.startDate, request.endDate)}`}</Text>
        <Notice tone="warning">
          {lang(
            'This removes the request for good. The employee will no longer see it in their portal.',
            'Hii inaondoa ombi kabisa. Mfanyakazi hataliona tena kwenye portal yake.',
          )}
        </Notice>
      </>
    ),
  });
}
