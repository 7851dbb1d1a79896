/*
 * Keeps schedules in step when the document they repeat is voided, deleted or credited.
 * askAboutSchedules runs first and turns the user's choice into a plan; withSchedulePlan then
 * carries it out around the actual request, one document at a time. To go on billing, a draft with
 * the same terms takes over the schedule before the source goes. Ending a schedule waits until the
 * request has succeeded. creditInstead runs the same question for a document that is credited
 * instead.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { linesFromRows, rowsFromLines } from '#features/line-sheet/sheet-lines.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { RadioField } from '#ui/form/choice-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { createDocument } from '../documents/document-changes.ts';
import { fetchDocument } from '../documents/document-requests.ts';
import { openCreditOf } from '../documents/paid-question.tsx';
import { repeatedTerms } from './repeated-terms.ts';
import { runningSchedules } from './running-schedules.ts';
import { cycleText } from './schedule-columns.ts';
import { changeSchedule, replaceSchedule, requireRunning } from './schedule-requests.ts';
import { scheduleValues } from './schedule-values.ts';

type Answer = 'continue' | 'end';

/** What becomes of the schedules that repeat what is to be removed. */
export interface SchedulePlan {
  /**
   * May hold schedules of several documents; withSchedulePlan picks the one that belongs to its
   * document.
   */
  schedules: RecurringSchedule[];
  answer: Answer;
}

/**
 * Words one schedule for the question: the number of its document, its cycle and its next date.
 * The number is undefined if the source isn't among the given documents.
 */
function nameOf(schedule: RecurringSchedule, documents: readonly AccountingDocument[]): string {
  const source = documents.find(({ invoiceId }) => invoiceId === schedule.sourceInvoiceId);
  const next = formatCalendarDate(schedule.nextBillingAt);
  return dotted(source?.referenceNumber, cycleText(schedule), lang(`next on ${next}`, `inayofuata ${next}`));
}

/**
 * The question before documents are voided, deleted or credited, for those that a schedule repeats. Answers `none` where
 * there is no schedule, and nothing when the user stops. What is credited stays, and can still be repeated.
 */
export async function askAboutSchedules(
  documents: readonly AccountingDocument[],
  title: string,
  question: string,
  isCredited = false,
): Promise<SchedulePlan | 'none' | undefined> {
  const schedules = await forDialog(runningSchedules(documents));
  // No list means no answer can be given, so the caller is told to stop, just as when the user
  // cancels.
  if (!schedules) return undefined;
  if (schedules.length === 0) return 'none';
  const names = schedules.map((schedule) => nameOf(schedule, documents)).join('; ');
  const answer = await openFormDialog<{ answer: Answer }, Answer>({
    id: 'scheduleQuestionModal',
    size: 'small',
    title,
    description: `${question} ${lang(`A schedule repeats it: ${names}.`, `Ratiba huirudia: ${names}.`)}`,
    submitLabel: lang('Continue', 'Endelea'),
    initial: { answer: 'continue' },
    // Only a choice: what follows from it sends the requests.
    submit: (values) => Promise.resolve(succeed(values.answer)),
    body: ({ fields }) => (
      <RadioField
        field={fields.answer}
        aria-label={lang('What becomes of the schedule', 'Ratiba itakuwaje')}
        layout="cards"
        options={[
          {
            value: 'continue',
            label: lang('Go on billing', 'Endelea kutoza'),
            sub: isCredited
              ? lang('The next one comes as planned.', 'Inayofuata itatoka kama ilivyopangwa.')
              : lang(
                  'A draft with the same terms takes its place.',
                  'Rasimu yenye masharti yaleyale itachukua nafasi yake.',
                ),
          },
          {
            value: 'end',
            label: lang('End the schedule', 'Maliza ratiba'),
            sub: lang('Nothing more is billed by it.', 'Haitatoa tena hati yoyote.'),
          },
        ]}
      />
    ),
  });
  // A dismissed dialog gives no answer, and that passes on as undefined rather than as a plan.
  return answer && { schedules, answer };
}

/**
 * Makes a draft copy of the source and hands the schedule over to it. Each step starts only if the
 * one before succeeded, so a failure before the handover leaves the schedule itself untouched.
 */
async function billFromDraft(schedule: RecurringSchedule): Promise<Result> {
  // Has to come before the draft is created: for a schedule that ended meanwhile, the draft would
  // be left with nothing to bill it.
  const running = await requireRunning(schedule);
  // A failed check is carried on as `source`, so one test below covers both failures.
  const source = running.ok ? await fetchDocument(schedule.sourceInvoiceId) : running;
  if (!source.ok) return source;
  const { lines = [], ...terms } = repeatedTerms(source.data, schedule.nextBillingAt);
  const draft = await createDocument({ ...terms, status: 'draft', lines: linesFromRows(rowsFromLines(lines)) });
  // The values passed are those the schedule was opened with. They count as no change of the
  // user's, so what is stored by now wins.
  return draft.ok ? replaceSchedule(schedule, draft.data, scheduleValues(schedule)) : draft;
}

/**
 * Voids, deletes or credits a document, and sees to its schedule: billing goes on before the source is gone, and ends
 * after.
 */
export async function withSchedulePlan<Data>(
  plan: SchedulePlan | 'none',
  invoiceId: string,
  request: (invoiceId: string) => Promise<Result<Data>>,
  isCredited = false,
): Promise<Result<Data>> {
  // Only the first schedule with this source is taken.
  const schedule = plan === 'none' ? undefined : plan.schedules.find((one) => one.sourceInvoiceId === invoiceId);
  // A document that no schedule repeats needs nothing but its own request.
  if (plan === 'none' || !schedule) return request(invoiceId);
  // The draft is made from the source, so this must happen while the source can still be fetched.
  // A credited document stays and keeps its schedule, so it needs no draft.
  const moved = plan.answer === 'continue' && !isCredited ? await billFromDraft(schedule) : undefined;
  // If billing couldn't be moved, the document isn't removed either.
  if (moved && !moved.ok) return moved;
  const done = await request(invoiceId);
  // Ended only after success, so that a refused removal doesn't cost the user the schedule.
  const ended = done.ok && plan.answer === 'end' ? await changeSchedule(schedule, { status: 'cancelled' }) : undefined;
  // A failure to end the schedule is returned even though the request itself has gone through by
  // then.
  return ended && !ended.ok ? ended : done;
}

/** For a document whose money was received: its credit, in place of voiding or deleting it. `leave` closes its view. */
export async function creditInstead(document: AccountingDocument, title: string, leave?: () => void): Promise<void> {
  const plan = await askAboutSchedules([document], title, '', true);
  // Only undefined stops here; `none` goes on to the credit.
  if (!plan) return;
  leave?.();
  await openCreditOf(document, () => {
    if (plan === 'none' || plan.answer === 'continue') return undefined;
    // The credit is made elsewhere, so the request handed over does nothing and succeeds. What
    // remains of withSchedulePlan is ending the schedule.
    return runRequest({
      request: () => withSchedulePlan(plan, document.invoiceId, () => Promise.resolve(succeed({})), true),
      success: lang('Its schedule has ended.', 'Ratiba yake imemalizwa.'),
    });
  });
}
