/*
 * Opens the forms that log new work and edit a logged entry, and the small form that adds a worker
 * while logging. Both work forms start from blankWork, show WorkFields and refuse a quantity that
 * is not above zero. On submit, sentFields trims the loose fields and scopeOf turns the single
 * chosen place into ids and a label. Once the server has accepted, the change goes into the audit
 * trail. Worker, job and rate are fixed when work is logged, so the edit form does not send them.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';
import type { PieceRateJob, Subject, WorkLogEntry } from '#contract/farming/labour/labour-records.ts';
import { idsOf, placeOfEntry } from '#contract/farming/manage/farm-index.ts';
import { serverWorkerId } from '#contract/farming/manage/worker-links.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { PlaceField, placeWithId } from '../../manage/places/place-field.tsx';
import { practiceText } from '../../manage/practice-text.ts';
import { FARM_WORDS } from '../../manage/terms.ts';
import { mirrorWorker } from '../../manage/workers/worker-sync.ts';
import { recordAudit } from '../../oversight/audit-trail.ts';
import { mayKeepRecords } from '../../oversight/rights.ts';
import { manageData } from '../../store/farm-requests.ts';
import { farmBlob, findRecord } from '../../store/farm-store.ts';
import { farmIndex, workerGroups } from '../../store/farm-view.ts';
import { pieceRateJobs, workers } from '../labour-data.ts';
import { FAILED, LABOUR_WORDS, rateText } from '../labour-terms.ts';
import { groupOptions, ProjectPicker, workerOption, workerOptions } from '../pickers.tsx';
import { noNumber, sentFields, startingValues } from '../sent-fields.ts';
import { openJobDialog } from './job-dialog.tsx';

/** What the form opens with. */
export interface WorkStart extends Subject {
  placeId?: string;
  activityId?: string;
  projectId?: string;
}

/**
 * A function, so that each form opened gets the current day. Its keys also decide what
 * startingValues takes over from a record: a field that is not named here never reaches the form.
 */
const blankWork = () => ({ workDate: today(), unitQty: 0, qualityRating: noNumber(), notes: '', placeId: '' });

/** The place's ids and its label, which is stored in English. Without a place, the activity's or the only farm. */
function scopeOf(placeId: string, fallback: Omit<WorkLogEntry, 'logId'>) {
  // The empty logId only completes the shape of an entry. The project is blanked, so the project
  // of an entry under edit plays no part in finding its place.
  const place = placeId
    ? placeWithId(placeId)
    : placeOfEntry(farmIndex(), { ...fallback, logId: '', projectId: undefined });
  const { farm, plot, subPlot } = place;
  // Listed from the narrowest to the widest, and only the first two that exist are kept. Subplot A
  // in plot B of farm C gives 'Subplot: A / Plot: B', while a farm alone gives 'Farm: C'.
  const named = [subPlot && `Subplot: ${subPlot.name}`, plot && `Plot: ${plot.name}`, farm && `Farm: ${farm.name}`];
  const scopeLabel = named.filter(Boolean).slice(0, 2).join(' / ');
  // With a label, the new ids are compared with the fallback: one that comes out empty where the
  // fallback holds a value is sent empty, so an old id does not linger beside the new place.
  // Without a label, the fallback's own ids are sent, leaving out the empty ones.
  const { farmId, plotId, subPlotId } = fallback;
  // A place that this device does not know stays as it is.
  return scopeLabel ? sentFields({ ...idsOf(place), scopeLabel }, fallback) : sentFields({ farmId, plotId, subPlotId });
}

/**
 * Gives false when there is no problem. The form starts at 0, so it can't be submitted until a
 * quantity is entered.
 */
const quantityProblem = (quantity: number) => quantity <= 0 && lang('Quantity must be > 0', 'Idadi lazima izidi 0');

/**
 * The unit is only a suffix beside the quantity and is not a field of the form. The place is
 * offered only when the device holds at least one farm.
 */
function WorkFields({ fields, unit }: { fields: Fields<ReturnType<typeof blankWork>>; unit: string | undefined }) {
  return (
    <>
      <NumberField label={WORDS.quantity()} suffix={unit} field={fields.unitQty} />
      <DateField label={lang('Work Date', 'Tarehe ya Kazi')} field={fields.workDate} />
      {farmBlob().farms.length > 0 && <PlaceField required={false} field={fields.placeId} />}
      <NumberField
        label={lang('Quality % (optional)', 'Ubora % (si lazima)')}
        placeholder="0–100"
        nullable
        whole
        min={0}
        max={100}
        field={fields.qualityRating}
      />
    </>
  );
}

async function createKibarua(typedName: string) {
  const saved = await openFormDialog({
    title: lang('New kibarua', 'Kibarua mpya'),
    size: 'small',
    submitLabel: LABOUR_WORDS.create(),
    initial: { fullName: typedName, phoneNumber: '', dailyRateTzs: noNumber() },
    // A blank phone number or day rate is left out of the request. A day rate of 0 is sent,
    // because 0 does not count as empty. Type, status and pay basis are fixed here, since the form
    // does not ask for them.
    submit: ({ fullName, ...rest }) =>
      manageData.call('POST /contract-farming/workers', {
        body: {
          ...sentFields(rest),
          fullName: fullName.trim(),
          workerType: 'vibarua',
          status: 'active',
          paymentBasis: 'piece_rate',
          customFields: { paymentFrequency: 'weekly' },
        },
      }),
    body: ({ fields }) => (
      <>
        <TextField
          label={WORDS.name()}
          required={lang('Name is required', 'Jina linahitajika')}
          field={fields.fullName}
        />
        <TextField label={WORDS.phone()} type="tel" field={fields.phoneNumber} />
        <MoneyField label={lang('Day rate', 'Ujira wa siku')} nullable field={fields.dailyRateTzs} />
      </>
    ),
    failure: FAILED.action(),
    success: (_reply, { fullName }) => lang(`Kibarua "${fullName}" added`, `Kibarua "${fullName}" ameongezwa`),
  });
  // Closing the form without saving gives nothing, so nothing is mirrored and the picker gets no
  // option. After a save, the returned option stands for the new worker in the picker that called
  // this.
  if (saved) mirrorWorker(saved.worker);
  return saved && workerOption(saved.worker);
}

const jobOption = ({ jobId, jobName, jobNameSw, rateTzs, unit }: PieceRateJob) => ({
  value: jobId,
  label: `${jobName} — ${rateText(rateTzs, unit)}`,
  sub: jobNameSw,
});

/**
 * Takes the same path as a new kibarua: the name typed in the picker fills the job form, and the
 * saved job comes back as an option.
 */
async function createJob(typedName: string) {
  const job = await openJobDialog(undefined, typedName);
  return job && jobOption(job);
}

const typeToAdd = () => lang('None yet. Type a name to add one.', 'Bado hakuna. Andika jina uongeze.');

function startingWork({ placeId = '', activityId, workerId = '', groupId = '', projectId = '' }: WorkStart) {
  const activity = findRecord('activities', activityId);
  // An activity names its worker with a prefix, and the records are looked up without it:
  // 'vibarua:42' searches for '42'.
  const kibarua = findRecord('vibarua', activity?.workerId?.replace('vibarua:', ''));
  // What the caller passes in wins over what the activity suggests. The place falls back from
  // subplot to plot to farm, so the narrowest one known is preselected. If the activity yields no
  // date, today's date from blankWork stays, because startingValues ignores empty values. A given
  // group switches the form to 'group', even when a worker is given too.
  return {
    ...startingValues(blankWork(), {
      workDate: activity?.activityDate || calendarDay(activity?.loggedAt),
      notes: practiceText(activity?.action) || activity?.kind,
    }),
    placeId: placeId || activity?.subPlotId || activity?.plotId || activity?.farmId || '',
    subject: groupId ? 'group' : 'worker',
    workerId: workerId || (kibarua && serverWorkerId(kibarua)) || '',
    groupId,
    projectId,
    pieceRateJobId: '',
  };
}

/**
 * Work linked to an activity is recorded twice, once under the entry and once under the activity,
 * so that the trail of either one shows it. Work without an activity gets the first record only.
 */
function auditNewEntry(log: WorkLogEntry | undefined, activityId: string | undefined): void {
  const note = activityId ? 'Logged labor against a Farm Manage activity.' : 'Standalone labor entry created.';
  recordAudit('work_log', log?.logId ?? '', 'Work log created', { after: log, note });
  if (activityId)
    recordAudit('activity', activityId, 'Work log linked', { after: log, note: 'Labor cost linked from Work Log.' });
}

export function openLogWorkDialog(start: WorkStart = {}) {
  const linkedActivityId = start.activityId;
  const pickSubject = lang('Pick a worker or group', 'Chagua mfanyakazi au kikundi');
  return openFormDialog({
    title: lang('Log work', 'Rekodi kazi'),
    initial: startingWork(start),
    // The form can hold a worker and a group at once if the user switched between them, so only
    // the id that matches the chosen subject is sent. The remaining fields (quality, notes,
    // project) are left out when empty. A cleared date becomes today.
    submit: ({ subject, workerId, groupId, placeId, workDate, unitQty, pieceRateJobId, ...rest }) =>
      manageData.call('POST /contract-farming/work-log', {
        body: {
          ...sentFields({ ...rest, linkedActivityId }),
          ...scopeOf(placeId, { linkedActivityId }),
          ...(subject === 'group' ? { groupId } : { workerId }),
          workDate: workDate || today(),
          unitQty,
          pieceRateJobId,
        },
      }),
    body({ fields, values }) {
      // Inactive jobs are not offered for new work. Until the jobs have loaded the list is empty.
      const jobs = (pieceRateJobs.data ?? []).filter(({ isActive }) => isActive);
      const subjects = [
        { value: 'worker', label: FARM_WORDS.worker() },
        { value: 'group', label: LABOUR_WORDS.group() },
      ];
      // The two subject pickers take turns in the same position. The key on the group picker makes
      // Preact build a new one on each switch. Without it, one picker would be reused and its
      // inner state would carry over from workers to groups.
      return (
        <>
          <RadioField<string>
            label={lang('Done by', 'Imefanywa na')}
            layout="row"
            options={subjects}
            wide
            field={fields.subject}
          />
          {values.subject === 'group' ? (
            <PickerField
              key="group"
              label={LABOUR_WORDS.group()}
              required={pickSubject}
              options={groupOptions()}
              madeFrom={workerGroups}
              ofPeople
              wide
              field={fields.groupId}
            />
          ) : (
            <PickerField
              label={FARM_WORDS.worker()}
              required={pickSubject}
              options={workerOptions()}
              madeFrom={workers}
              ofPeople
              create={mayKeepRecords() ? createKibarua : undefined}
              noRecords={typeToAdd()}
              wide
              field={fields.workerId}
            />
          )}
          <PickerField
            label={LABOUR_WORDS.job()}
            required={lang('Pick a job', 'Chagua kazi')}
            options={jobs.map(jobOption)}
            madeFrom={pieceRateJobs}
            create={mayKeepRecords() ? createJob : undefined}
            noRecords={typeToAdd()}
            wide
            field={fields.pieceRateJobId}
          />
          <WorkFields fields={fields} unit={jobs.find(({ jobId }) => jobId === values.pieceRateJobId)?.unit} />
          <ProjectPicker field={fields.projectId} />
          <TextAreaField label={WORDS.notes()} rows={2} wide field={fields.notes} />
        </>
      );
    },
    validate: ({ unitQty }) => ({ unitQty: quantityProblem(unitQty) }),
    failure: FAILED.action(),
    // The server's reply decides the message, since a new entry can come back already approved.
    success: ({ log }) =>
      log?.status === 'approved'
        ? lang('Work logged and approved', 'Kazi imerekodiwa na kuidhinishwa')
        : lang('Work logged', 'Kazi imerekodiwa'),
    onSaved: ({ log }) => auditNewEntry(log, linkedActivityId),
  });
}

function editNotes({ pieceRateJobName, rateTzsSnapshot, unit, status = '' }: WorkLogEntry): string {
  const locked = `${pieceRateJobName} · ${rateText(rateTzsSnapshot, unit)}`;
  // Only these two statuses add a sentence about what saving does. Any other adds nothing after
  // the note on the locked fields.
  const afterwards: Partial<Record<string, string>> = {
    disputed: lang(
      'Saving re-activates this disputed log for approval.',
      'Ukihifadhi, rekodi hii itasubiri idhini tena.',
    ),
    approved: lang('This log stays approved after editing.', 'Rekodi hii itabaki imeidhinishwa.'),
  };
  return `${lang(
    `Worker/Job and rate are locked: ${locked}. To change those, delete and re-log.`,
    `Mfanyakazi, kazi na kiwango havibadiliki: ${locked}. Kuvibadili, futa na urekodi upya.`,
  )} ${afterwards[status] ?? ''}`;
}

/**
 * The form has one place field while the entry has up to three ids, so the narrowest one is used.
 * The whole entry is passed in, but startingValues keeps only the names in blankWork, so status,
 * worker and rate stay out of the form.
 */
const entryValues = (entry: WorkLogEntry) =>
  startingValues(blankWork(), { ...entry, placeId: entry.subPlotId || entry.plotId || entry.farmId });

export function openEditEntryDialog(entry: WorkLogEntry) {
  return openFormDialog({
    title: lang('Edit work log', 'Hariri rekodi ya kazi'),
    description: entry.pieceRateJobName,
    initial: entryValues(entry),
    record: editedRecord(() => manageData.rows('GET /contract-farming/work-log', 'logs?'), 'logId', entry, entryValues),
    // Here rest is the quality and the notes. They are compared with the entry, so wiping a stored
    // note sends an empty string that clears it, while a note that was empty before and still is
    // gets left out. A cleared date falls back to the stored one, and to today only if there was
    // none.
    submit: ({ placeId, workDate, unitQty, ...rest }) =>
      manageData.call('PATCH /contract-farming/work-log/:logId', {
        params: entry,
        body: {
          ...sentFields(rest, entry),
          ...scopeOf(placeId, entry),
          workDate: workDate || entry.workDate || today(),
          unitQty,
        },
      }),
    body: ({ fields }) => (
      <>
        <WorkFields fields={fields} unit={entry.unit} />
        <TextAreaField label={WORDS.notes()} rows={2} wide field={fields.notes} />
        <Notice>{editNotes(entry)}</Notice>
      </>
    ),
    validate: ({ unitQty }) => ({ unitQty: quantityProblem(unitQty) }),
    failure: FAILED.action(),
    success: lang('Work log updated', 'Rekodi ya kazi imesasishwa'),
    onSaved({ log }) {
      // The trail gets the entry as it was when the dialog opened, next to the one in the server's
      // reply.
      const note = 'Work log details or Farm Manage scope updated.';
      recordAudit('work_log', entry.logId, 'Work log updated', { before: entry, after: log, note });
    },
  });
}
