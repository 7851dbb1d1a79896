/*
 * Lets HR change the type, dates, days and note of a leave request and, while it is pending,
 * approve it in the same step. editLeaveItem reads the list again, finds the current version of
 * the request and opens LeaveEditor on it. The form checks its values with problemWith and sends
 * them through approveRequest or updateRequest, depending on a flag that the pressed button
 * decides. Refusals come back as text for the form, and a successful save closes the dialog with a
 * toast.
 */
import { useRef } from 'preact/hooks';
import type { LeaveRequest } from '#contract/hr-payroll/leave.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult, type Failure } from '#core/requests/request.ts';
import { nameAndNumber } from '#features/hr/people.ts';
import { leaveTypes } from '#features/hr/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { payrollRuns } from '../payroll/payroll-data.ts';
import { concernsText } from './days-left.ts';
import { approveRequest, updateRequest } from './leave-actions.tsx';
import { isPending, leaveRequests } from './leave-data.ts';

/**
 * Required because a request may lack a note, while the form field needs a value to start from.
 */
type Values = Required<Pick<LeaveRequest, 'leaveType' | 'startDate' | 'endDate' | 'days' | 'hrNote'>>;

/**
 * Cuts a request down to what the form edits. The initial values and editedRecord both use it, so
 * they compare the same fields, with a missing note as empty text in both.
 */
const termsOf = ({ leaveType, startDate, endDate, days, hrNote = '' }: LeaveRequest): Values => ({
  leaveType,
  startDate,
  endDate,
  days,
  hrNote,
});

/**
 * Reports the first problem only, or false when the values can be sent. Whether the days fit
 * within the dates is not checked here; the server answers that with days_exceed_dates.
 */
function problemWith({ startDate, endDate, days }: Values): string | false {
  if (!startDate || !endDate) return lang('Pick both dates.', 'Chagua tarehe zote mbili.');
  // The dates are year-first text, so comparing them as text follows the calendar: 2024-03-09
  // comes before 2024-03-10. Equal dates pass, as leave of one day.
  if (endDate < startDate)
    return lang('The end date is before the start date.', 'Tarehe ya kumaliza iko kabla ya kuanza.');
  // Turns away 0, 2.5 and a value that is not a number; 1 is the smallest that passes.
  return (
    (!Number.isInteger(days) || days < 1) &&
    lang('Days must be a whole number of at least 1.', 'Siku ziwe namba kamili, angalau 1.')
  );
}

/**
 * Gives the refusals that belong to leave their own wording and leaves the rest to failureText.
 */
function leaveErrorText(failure: Failure): string {
  const codes = {
    days_exceed_dates: lang('There are more days than the dates cover.', 'Siku ni nyingi kuliko tarehe ulizochagua.'),
    leave_overlap: lang(
      'The employee already has approved leave on these dates.',
      'Mfanyakazi tayari ana likizo iliyoidhinishwa tarehe hizi.',
    ),
    leave_request_not_found: lang('Leave request not found', 'Ombi la likizo halikupatikana'),
  };
  return failureText(failure, { codes });
}

function LeaveEditor({ request, close }: { request: LeaveRequest; close: () => void }) {
  // Decides whether submitting approves or merely saves. A ref, because saveWithoutApproving
  // changes it and submits straight away, without a render in between. It starts out true for a
  // pending request and false for one already decided.
  const approves = useRef(isPending(request));

  const form = useForm<Values, { days?: number }>({
    initial: termsOf(request),
    record: editedRecord(leaveRequests, 'leaveRequestId', request, termsOf, {
      together: ['startDate', 'endDate', 'days'],
    }),
    validate: problemWith,
    // Days are sent as text, so 3 becomes "3". The answer to an update is mapped to an empty
    // object to give both branches the same shape. A failure is returned as a string, a success as
    // the result itself.
    async submit(values) {
      const terms = { ...values, days: String(values.days) };
      const result = approves.current
        ? await approveRequest(request, terms)
        : mapResult(await updateRequest(request, terms), () => ({}));
      return result.ok ? result : leaveErrorText(result);
    },
    choice: approves,
    // Prefers the number of days in the server's answer. After an update there is none, because
    // submit emptied it, and the entered number is used.
    onSaved(saved, values) {
      const granted = saved.days ?? values.days;
      close();
      toast(
        approves.current
          ? lang(`Leave approved — ${counted(granted, 'day')}`, `Likizo imeidhinishwa — siku ${granted}`)
          : lang('Leave request updated', 'Ombi la likizo limesasishwa'),
      );
    },
  });

  // The flag must stay false until submit has finished, since both submit and onSaved read it. It
  // is then set back, so that after a failed save the main button approves again.
  async function saveWithoutApproving() {
    approves.current = false;
    await form.submit();
    approves.current = true;
  }

  const { fields } = form;
  // Worked out anew on each render from the request overlaid with the unsaved values, so the
  // warning follows what is being typed. For a request that is no longer pending, the stored
  // version goes along as well.
  const concerns = concernsText({ ...request, ...form.values }, isPending(request) ? undefined : request);
  const saveLabel = lang('Save changes', 'Hifadhi mabadiliko');
  // A pending request has two ways out: the main button approves with the entered values, and the
  // footer button saves them and leaves it pending. For other requests the main button saves and
  // there is no second one.
  return (
    <FormDialog
      form={form}
      title={lang('Edit Leave Request', 'Hariri Ombi la Likizo')}
      description={dotted(nameAndNumber(request), request.reason)}
      submitLabel={isPending(request) ? WORDS.approve() : saveLabel}
      busyLabel={WORDS.saving()}
      footer={
        isPending(request) && (
          <Button disabled={form.busy.value} onClick={saveWithoutApproving}>
            {saveLabel}
          </Button>
        )
      }
    >
      <SelectField id="lre-type" label={WORDS.type()} field={fields.leaveType} options={leaveTypes.options()} />
      <NumberField id="lre-days" label={lang('Days', 'Siku')} field={fields.days} />
      <DateField id="lre-start" label={lang('From', 'Kuanzia')} field={fields.startDate} />
      <DateField id="lre-end" label={lang('To', 'Hadi')} field={fields.endDate} />
      {concerns && <Notice tone="warning">{concerns}</Notice>}
      <TextAreaField
        id="lre-note"
        label={lang('Note to the employee', 'Ujumbe kwa mfanyakazi')}
        field={fields.hrNote}
        rows={2}
      />
    </FormDialog>
  );
}

/** Starts from what colleagues have decided since the list was read. Resolves once the editor is open. */
export async function editLeaveItem({ leaveRequestId }: LeaveRequest): Promise<void> {
  // The row that was clicked may be out of date, so only its id is used from here on. Payroll runs
  // are loaded too, before the editor first asks for concerns.
  const read = await forDialog(Promise.all([leaveRequests.reload({ quietly: true }), payrollRuns.load()]));
  if (!read) return;
  // Only the outcome of the reload is examined; a failed payroll load does not keep the editor
  // from opening.
  const [fresh] = read;
  if (!fresh.ok) return toast(failureText(fresh), 'error');
  // Finds nothing if the request has been deleted since the table was drawn.
  const current = fresh.data.find((other) => other.leaveRequestId === leaveRequestId);
  if (!current) return toast(lang('Leave request not found', 'Ombi la likizo halikupatikana'), 'error');
  void openDialog((close) => <LeaveEditor request={current} close={close} />);
}
