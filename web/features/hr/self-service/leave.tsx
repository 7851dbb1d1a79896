/*
 * Shows an employee's leave balance and history, with a form for requesting more when they may
 * write. The balance and the list come from a single loaded reply, so the figures and the rows
 * belong to the same answer. The form holds its own state and does not touch that reply: the
 * history follows its path for changes instead. Where HR granted a different number of days than
 * was asked for, the row tells both.
 */
import type { LeaveRequest } from '#contract/hr-payroll/leave.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFollow, useResource } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { leaveStatuses, leaveTypes } from '../terms.ts';
import { FormCard } from './form-card.tsx';
import { isReadOnly, loadLeave, selfService, type PanelProps } from './portal-data.ts';

/**
 * Required makes each field a definite string, so the form has no undefined values to handle; an
 * empty string stands for a date not yet picked.
 */
const BLANK_REQUEST: Required<Pick<LeaveRequest, 'leaveType' | 'startDate' | 'endDate' | 'reason'>> = {
  leaveType: 'annual',
  startDate: '',
  endDate: '',
  reason: '',
};

function LeaveForm() {
  const form = useForm({
    initial: BLANK_REQUEST,
    // Only missing dates are caught here. The order of the two is guided by the min of the second
    // date field, which follows the chosen start.
    validate: ({ startDate, endDate }) =>
      (!startDate || !endDate) && lang('Pick start and end dates', 'Chagua tarehe ya kuanza na ya kumaliza'),
    // A reason of nothing but spaces is trimmed to an empty string and then sent as undefined, so
    // a blank reason counts as none given.
    submit: (values) =>
      selfService.call('POST /hr-payroll/me/leave-requests', {
        body: { ...values, reason: values.reason.trim() || undefined },
      }),
    failure: lang('Could not submit', 'Imeshindwa kuwasilisha'),
    onSaved() {
      toast(lang('Leave request submitted', 'Ombi la likizo limewasilishwa'));
      // Returns the form to annual leave with empty dates, ready for another request.
      form.reset(BLANK_REQUEST);
    },
  });
  const { fields } = form;
  return (
    <FormCard
      title={lang('Request leave', 'Omba likizo')}
      form={form}
      submitLabel={lang('Submit request', 'Wasilisha ombi')}
    >
      <SelectField label={WORDS.type()} field={fields.leaveType} options={leaveTypes.options()} />
      <DateField label={lang('From', 'Kuanzia')} field={fields.startDate} />
      <DateField label={lang('To', 'Hadi')} field={fields.endDate} min={fields.startDate.value} />
      <TextField
        label={lang('Reason (optional)', 'Sababu (si lazima)')}
        placeholder={WORDS.reason()}
        field={fields.reason}
        wide
      />
    </FormCard>
  );
}

const range = (from: string | undefined, to: string | undefined) =>
  `${formatCalendarDate(from)} → ${formatCalendarDate(to)}`;

/**
 * Gives the note under the day count when the request and the grant differ. With days 3 and
 * requestedDays 5 it reads "you asked 5", followed by the requested dates in brackets if a
 * requested start is known.
 */
function askedFor({ days, requestedDays = days, requestedStartDate, requestedEndDate }: LeaveRequest): string {
  // The default above makes a missing requestedDays equal to days, so such a record ends here with
  // no note. The default covers undefined but not null; leaveOf is expected to have turned null
  // into undefined before this.
  if (requestedDays === days) return '';
  const dates = requestedStartDate ? ` (${range(requestedStartDate, requestedEndDate)})` : '';
  return lang(`you asked ${requestedDays}`, `uliomba ${requestedDays}`) + dates;
}

/**
 * HR's note shows whatever the status, but a rejection reason only while the request is rejected,
 * so a reason left on a record with another status stays hidden.
 */
const answerOf = ({ status, hrNote, rejectionReason }: LeaveRequest) =>
  dotted(hrNote && `HR: ${hrNote}`, status === 'rejected' && rejectionReason);

export function Leave({ me }: PanelProps) {
  const leave = useFollow(useResource(loadLeave), '/hr-payroll/me/leave');
  // Undefined until the reply arrives, so the cards get no value rather than a zero that would
  // look like a used-up allowance.
  const balance = leave.data?.balance;
  return (
    <>
      <KpiStrip>
        <KpiCard label={lang('Annual days left', 'Siku za likizo zilizobaki')} value={balance?.remainingAnnual} />
        <KpiCard label={lang('Sick days left', 'Siku za ugonjwa zilizobaki')} value={balance?.remainingSick} />
        <KpiCard label={lang('Annual used', 'Siku za likizo zilizotumika')} value={balance?.usedAnnual} />
      </KpiStrip>
      {!isReadOnly(me) && <LeaveForm />}
      <h2>{lang('My leave history', 'Historia ya likizo zangu')}</h2>
      <RecordList<LeaveRequest>
        source={partOf(leave, ({ leaveRequests = [] }) => leaveRequests)}
        rowKey={(request) => request.leaveRequestId}
        search={false}
        empty={lang('No leave requests yet', 'Bado hakuna maombi ya likizo')}
        columns={[
          textColumn(WORDS.type(), (request) => leaveTypes.label(request.leaveType), { strong: true }),
          {
            header: lang('Dates', 'Tarehe'),
            // A record served without an end date still shows a full range here, because leaveOf
            // fills the end with the start date.
            cell: ({ startDate, endDate }) => range(startDate, endDate),
          },
          { header: lang('Days', 'Siku'), cell: ({ days }) => lang(`${days}d`, `siku ${days}`), detail: askedFor },
          badgeColumn(WORDS.status(), (request) => leaveStatuses.look(request.status), {
            detail: answerOf,
          }),
        ]}
      />
    </>
  );
}
