/*
 * Shows one client document request in a drawer and defines what the firm may do with it.
 * jobActions builds the action list, which serves both the drawer and the rows of the shop queue.
 * Status changes go through moveAction, which consults the shared jobMoves table, while text
 * editing and downloads have requests of their own. The drawer finds its job in docJobs by id, so
 * that list is the source of what it displays.
 */
import { type DocJob, type JobMove, jobMoves } from '#contract/attorneys/shop/shop.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { isOpenTo } from '#contract/status-actions.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer } from '#ui/overlay/record-drawer.tsx';
import { may } from '../access.ts';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { shownName } from '../labels/human-label.ts';
import { whenOk } from '../website/site-data.ts';
import { docJobs, jobStatuses, templateOf } from './shop-data.ts';
import { questionLabel } from './template-words.ts';

const draftWord = () => lang('Document text', 'Maandishi ya waraka');

/**
 * Returns false when jobMoves does not open the move to this job, so callers can put the result
 * straight into an action list. The confirm text is optional; review and deliver pass none.
 */
function moveAction(job: DocJob, move: JobMove, label: string, confirm?: string): Action | false {
  const run = () =>
    runRequest({
      confirm,
      // One endpoint takes every move, and the body names which. Apart from 'pay', the success
      // message is the label of the status the move leads to.
      request: () => firm.call('POST /attorneys/doc-jobs/:jobId/transition', { params: job, body: { move } }),
      success: move === 'pay' ? lang('Payment recorded', 'Malipo yamerekodiwa') : jobStatuses.label(jobMoves[move].to),
      failure: firmFailure(),
    });
  return isOpenTo<DocJob>(jobMoves[move], job) && { label, run, danger: move === 'cancel' };
}

/**
 * Turns an absent draft into empty text, both for the first value of the field and for the mapper
 * passed to editedRecord.
 */
const draftOf = ({ draftText = '' }: DocJob) => ({ draftText });

/**
 * Offered by jobActions only while the job is in review. The body sent is the form's values, so
 * draftText is the one property patched.
 */
function editDraft(job: DocJob) {
  return openFormDialog({
    size: 'large',
    title: draftWord(),
    initial: draftOf(job),
    record: editedRecord(docJobs, 'jobId', job, draftOf),
    submit: (body) => firm.call('PATCH /attorneys/doc-jobs/:jobId', { params: job, body }),
    failure: firmFailure(),
    body: ({ fields }) => <TextAreaField wide required rows={18} field={fields.draftText} aria-label={draftWord()} />,
  });
}

/**
 * The format is used twice, as the query value and as the file extension: 'docx' for a job with
 * templateName 'Lease' saves 'Lease.docx', and without a name 'document.docx'.
 */
function download(job: DocJob, format: string) {
  const request = () =>
    firm.call('GET /attorneys/doc-jobs/:jobId/download', { params: job, query: { format }, as: 'file' });
  // The save step is chained inside the request, so runRequest waits for the whole chain and not
  // for the fetch alone.
  return runRequest({
    request: () => whenOk(request(), (file) => saveFile(file, `${job.templateName ?? 'document'}.${format}`)),
    failure: firmFailure(),
  });
}

/**
 * Without the 'diy.write' permission the list is empty, and that includes the downloads. Entries
 * may be false where a move or the text edit does not fit the current status; the two downloads do
 * not depend on status.
 */
export function jobActions(job: DocJob): (Action | false)[] {
  if (!may('diy.write')) return [];
  const price = formatMoney(job.priceTzs ?? 0);
  return [
    moveAction(job, 'review', lang('Start review', 'Anza ukaguzi')),
    moveAction(
      job,
      'pay',
      lang('Mark paid', 'Weka kuwa imelipwa'),
      lang(`Book a cash sale of ${price}?`, `Rekodi mauzo ya taslimu ya ${price}?`),
    ),
    moveAction(
      job,
      'seal',
      lang('Seal', 'Gonga muhuri'),
      lang(
        'Seal this document? It cannot be edited afterwards.',
        'Gonga muhuri kwenye waraka huu? Hautaweza kuhaririwa tena.',
      ),
    ),
    moveAction(job, 'deliver', lang('Deliver', 'Kabidhi')),
    job.status === 'in_review' && { label: lang('Edit text', 'Hariri maandishi'), run: () => void editDraft(job) },
    { label: `${WORDS.download()} PDF`, run: () => download(job, 'pdf') },
    { label: `${WORDS.download()} Word`, run: () => download(job, 'docx') },
    moveAction(job, 'cancel', lang('Cancel request', 'Ghairi ombi'), lang('Cancel this request?', 'Ghairi ombi hili?')),
  ];
}

/**
 * Joins the stored answers with the template's questions to label them. Runs of line breaks in the
 * draft count as one, so 'A\n\nB' gives two paragraphs.
 */
function JobDetail({ job }: { job: DocJob }) {
  const questions = templateOf(job.templateId)?.interviewSchema?.fields ?? [];
  // Walks the answers and not the questions, so an answer whose question or template can't be
  // found is still listed, with a label made from its key alone.
  const answers = Object.entries(job.answers ?? {}).map(([key, value]) => {
    const question = questions.find((one) => one.key === key) ?? { key };
    // If a date answer can't be formatted to a non-empty text, the raw answer is shown instead.
    return { label: questionLabel(question), value: (question.type === 'date' && formatCalendarDate(value)) || value };
  });
  return (
    <>
      <Facts
        facts={[
          { label: WORDS.email(), value: job.submitterEmail },
          { label: WORDS.phone(), value: formatPhone(job.submitterPhone) },
          { label: WORDS.date(), value: formatDateTime(job.createdAt) },
          job.priceTzs !== undefined && { label: WORDS.price(), value: formatMoney(job.priceTzs) },
          ...answers,
        ]}
      />
      {job.draftText && (
        <Card title={draftWord()}>
          {job.draftText.split(/\n+/).map((line) => (
            <p>{line}</p>
          ))}
        </Card>
      )}
    </>
  );
}

/**
 * Keeps only the id of the job it is given. The record is looked up in the list, so a status
 * changed by an action is not masked by the object from the clicked row.
 */
export function openJobDrawer({ jobId }: DocJob) {
  return openDialog(() => (
    <RecordDrawer
      source={partOf(docJobs, (jobs) => jobs.find((job) => job.jobId === jobId))}
      kind={lang('Client request', 'Ombi la mteja')}
      describe={(job) => ({
        name: shownName(job.templateName),
        description: job.clientName ?? job.submitterName,
        badge: jobStatuses.look(job.status),
        actions: jobActions(job),
        tabs: [{ id: 'request', label: '', content: <JobDetail job={job} /> }],
      })}
    />
  ));
}
