/*
 * Builds the row actions that pause, resume, cancel or delete a schedule, in the words of the list
 * that asks for them. Each goes through runRequest with its request and its messages, and
 * cancelling and deleting also bring a question to confirm. The actions come in two groups, so a
 * list can put its own between them.
 */
import type { RecurringSchedule, ScheduleStatus } from '#contract/accounting/recurring-schedule.ts';
import { lang } from '#core/language.ts';
import type { FailureWording } from '#core/requests/request.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { scheduleStatus } from './schedule-columns.ts';
import { changeSchedule, deleteSchedule } from './schedule-requests.ts';

interface ScheduleWording {
  /** As it starts a sentence: "Recurring bill". */
  name: string;
  cancelQuestion: string;
  /**
   * The bill list gives a plain text, the invoice list the result of messageOr.
   */
  updateFailure: FailureWording;
  deleteQuestion: string;
  deleted: string;
}

/** Pause or resume, cancel and delete, for the schedules of invoices and of bills. */
export function scheduleActions(schedule: RecurringSchedule, wording: ScheduleWording) {
  // Returns a function, so building the menu sends nothing. The success text joins the name and
  // the new status: 'Recurring bill' and 'paused' give 'Recurring bill paused', and the Swahili
  // takes the badge's label in lower case.
  const switchTo = (status: ScheduleStatus) => () =>
    runRequest({
      confirm: status === 'cancelled' ? { message: wording.cancelQuestion, danger: true } : undefined,
      // Passes the status alone, leaving the other terms out of the change.
      request: () => changeSchedule(schedule, { status }),
      success: `${wording.name} ${lang(status, scheduleStatus(status).label.toLowerCase())}`,
      failure: wording.updateFailure,
    });
  const remove = () =>
    runRequest({
      confirm: { message: wording.deleteQuestion, danger: true },
      request: () => deleteSchedule(schedule),
      success: wording.deleted,
      failure: lang('Failed to delete.', 'Imeshindwa kufuta.'),
    });

  // An active schedule gets Pause, Cancel and Delete; a cancelled one has `false` in every place
  // but Delete.
  return {
    toggles: [
      schedule.status === 'active' && { label: lang('Pause', 'Sitisha'), run: switchTo('paused') },
      schedule.status === 'paused' && { label: lang('Resume', 'Endeleza'), run: switchTo('active') },
    ],
    endings: [
      schedule.status !== 'cancelled' && {
        label: lang('Cancel schedule', 'Ghairi ratiba'),
        danger: true,
        run: switchTo('cancelled'),
      },
      { label: WORDS.delete(), danger: true, run: remove },
    ],
  };
}
