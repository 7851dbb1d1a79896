/*
 * Builds the three tables of the leave page: pending requests, all requests and balances. The two
 * request tables read the same list and share their first columns and their action builders, which
 * pass the row on to the leave actions or the editor. A request therefore leaves the pending table
 * as soon as its status changes in that list. Which actions a row offers depends on the table and
 * on the request's status.
 */
import type { LeaveBalance, LeaveRequest } from '#contract/hr-payroll/leave.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { findEmployee, numberOf } from '#features/hr/people.ts';
import { leaveStatuses, leaveTypes } from '#features/hr/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { byStatus } from '../status-filter.ts';
import { approveLeaveItem, deleteLeaveItem, rejectLeaveItem } from './leave-actions.tsx';
import { isPending, leaveBalances, leaveDates, leaveRequests } from './leave-data.ts';
import { editLeaveItem } from './leave-editor.tsx';
import './leave.css';

/**
 * Tells what the employee first asked for, if HR settled on another number of days. A request for
 * 5 days cut to 3 gives "asked 5", followed by the requested dates in brackets when they are
 * wanted and known.
 */
function askedFor(
  { days, requestedDays = days, requestedStartDate, requestedEndDate }: LeaveRequest,
  withDates: boolean,
): string {
  // Without a recorded number, requestedDays defaults to days and nothing is shown. The same goes
  // for leave that was moved to other dates but kept its length.
  if (requestedDays === days) return '';
  const dates = withDates && requestedStartDate ? ` (${leaveDates(requestedStartDate, requestedEndDate)})` : '';
  return lang(`asked ${requestedDays}`, `aliomba ${requestedDays}`) + dates;
}

/**
 * The order matters: no reviewer gives a dash, the current user is addressed as "You", and others
 * are looked up among the employees. A reviewer who is not found there gets the general HR label.
 */
function reviewerName(userId: string | undefined): string {
  if (!userId) return '—';
  if (userId === actingUserId()) return lang('You', 'Wewe');
  return findEmployee(userId)?.fullName ?? lang('HR / Admin', 'HR / Msimamizi');
}

/**
 * The columns that both request tables begin with. The second argument lets a table change how the
 * type column behaves on a phone without repeating the rest.
 */
function requestColumns(
  { withAskedDates }: { withAskedDates: boolean },
  type: Pick<Column<LeaveRequest>, 'phone'> = {},
): Column<LeaveRequest>[] {
  return [
    textColumn(WORDS.employee(), (request) => request.employeeName, { strong: true, detail: numberOf }),
    badgeColumn(WORDS.type(), (request) => leaveTypes.look(request.leaveType), type),
    dateColumn(lang('From', 'Kuanzia'), (request) => request.startDate),
    dateColumn(lang('To', 'Hadi'), (request) => request.endDate),
    textColumn(lang('Days', 'Siku'), (request) => request.days, {
      detail: (request) => askedFor(request, withAskedDates),
    }),
  ];
}

/**
 * Returns the promise of editLeaveItem, so the caller can wait until the fresh data is read and
 * the editor is open. Reject and remove discard theirs.
 */
const edit = (request: LeaveRequest) => ({ label: WORDS.edit(), run: () => editLeaveItem(request) });
const reject = (request: LeaveRequest) => ({ label: WORDS.reject(), run: () => void rejectLeaveItem(request) });
const remove = (request: LeaveRequest) => ({
  label: WORDS.delete(),
  danger: true,
  run: () => void deleteLeaveItem(request),
});

/**
 * Lists what still needs a decision, with the employee's reason as the last column. This is the
 * only table with a direct approve action; in the full list a pending request is approved through
 * its editor.
 */
export function PendingRequests() {
  const reason: Column<LeaveRequest> = {
    header: WORDS.reason(),
    phone: 'wide',
    // Long reasons are cut off in the cell, so the title attribute carries the full text.
    cell: (request) => (
      <div class="leave-reason truncate" title={request.reason}>
        {request.reason || '—'}
      </div>
    ),
  };
  return (
    <RecordList<LeaveRequest>
      id="leavePendingTbody"
      source={partOf(leaveRequests, (all) => all.filter(isPending))}
      rowKey={(request) => request.leaveRequestId}
      search={false}
      empty={lang('No pending leave requests', 'Hakuna maombi ya likizo yanayosubiri')}
      columns={[...requestColumns({ withAskedDates: false }), reason]}
      rowActions={(request) => [
        { label: WORDS.approve(), run: () => approveLeaveItem(request) },
        {
          ...edit(request),
          hint: lang('Change dates or days, then approve', 'Badilisha tarehe au siku, kisha idhinisha'),
        },
        reject(request),
        {
          ...remove(request),
          hint: lang('Delete this request (e.g. sent twice)', 'Futa ombi hili (mf. limetumwa mara mbili)'),
        },
      ]}
    />
  );
}

/**
 * Lists requests of every status, with a filter. Rows differ in their actions: a pending request
 * can be edited or deleted, an approved one edited or rejected, and one with another status only
 * deleted. Conditions that do not hold leave false in the list of actions.
 */
export function AllRequests() {
  const none = lang('No leave requests found', 'Hakuna maombi ya likizo');
  return (
    <RecordList<LeaveRequest>
      id="leaveAllTbody"
      source={leaveRequests}
      rowKey={(request) => request.leaveRequestId}
      filters={[byStatus('leaveFilter', leaveStatuses.options())]}
      empty={none}
      noMatch={none}
      columns={[
        ...requestColumns({ withAskedDates: true }, { phone: 'double' }),
        badgeColumn(WORDS.status(), (request) => leaveStatuses.look(request.status), {
          // HR's note to the employee stands beneath the status that it explains.
          detail: (request) => request.hrNote,
        }),
        textColumn(lang('Reviewer', 'Mhakiki'), (request) => reviewerName(request.reviewedByUserId)),
        dateColumn(lang('Requested', 'Liliombwa'), (request) => request.createdAt),
      ]}
      rowActions={(request) => [
        (isPending(request) || request.status === 'approved') && edit(request),
        request.status === 'approved' && reject(request),
        request.status !== 'approved' && remove(request),
      ]}
    />
  );
}

/**
 * Both limits belong to the lower band: 5 days or fewer is danger, 6 to 10 is warning and 11 or
 * more is success. A negative balance also falls under danger.
 */
function remainingTone({ remainingAnnual }: LeaveBalance): Tone {
  if (remainingAnnual <= 5) return 'danger';
  return remainingAnnual <= 10 ? 'warning' : 'success';
}

/**
 * Used adds up annual, sick and other leave, while Remaining counts annual leave alone, so the two
 * need not add up to the annual allowance. With 4 annual, 2 sick and 1 other day taken, Used shows
 * 7.
 */
export function Balances() {
  return (
    <RecordList<LeaveBalance>
      id="leaveBalanceTbody"
      source={leaveBalances}
      rowKey={(balance) => balance.employeeId}
      empty={lang('No active employees', 'Hakuna wafanyakazi walio kazini')}
      columns={[
        textColumn(WORDS.employee(), (balance) => balance.employeeName, { strong: true, detail: numberOf }),
        {
          header: lang('Annual', 'Ya mwaka'),
          align: 'end',
          nowrap: true,
          // What is left comes first, then the full allowance: 17 / 21 means that 17 of 21 days
          // remain.
          cell: (balance) => `${balance.remainingAnnual} / ${balance.annual}`,
        },
        {
          header: lang('Sick', 'Ugonjwa'),
          align: 'end',
          nowrap: true,
          cell: (balance) => `${balance.remainingSick} / ${balance.sick}`,
        },
        numberColumn(
          lang('Used', 'Zilizotumika'),
          (balance) => balance.usedAnnual + balance.usedSick + balance.usedOther,
        ),
        numberColumn(lang('Remaining', 'Zilizobaki'), (balance) => balance.remainingAnnual, {
          strong: true,
          tone: remainingTone,
        }),
      ]}
    />
  );
}
