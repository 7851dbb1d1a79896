/*
 * Lists a project's site diary and opens the form that adds or edits an entry. `ProjectScreen`
 * renders `Diary` for a project, and both the main button and the row action lead to
 * `openDiaryForm`, with a stored entry in the second case. On submit, picked photos are first
 * shrunk and turned into text, and one that is too large stops the save before any request is
 * made. The remaining values then go out in one body, by POST for a new entry or PUT for a stored
 * one.
 */
import { today } from '#contract/calendar-day.ts';
import type { DiaryEntry } from '#contract/teamwork/project-site.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { MEGABYTE } from '#core/files/file-size.ts';
import { readDataUrl } from '#core/files/pictures.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { FileField } from '#ui/form/files/file-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { resizeFile } from '#widgets/photo-capture/downscale.ts';
import { figureColumn, qty } from '../project-columns.tsx';
import { may } from '../project-data.ts';
import { editTitle, given, refusedAs, savedKeeping } from '../project-forms.tsx';
import { isForbidden, ProjectScreen } from '../project-screen.tsx';
import { TITLES } from '../project-sections.ts';
import { PROJECT_WORDS } from '../project-terms.ts';

const LONGEST_SIDE = 2000;
/**
 * Both the check and the refusal message read this figure, so they cannot disagree. The comparison
 * is strict, so a file of exactly this size still passes.
 */
const MOST_MEGABYTES = 4;

const siteDiary = () => lang('Site Diary', 'Kumbukumbu za Siku');

/**
 * Keys match the form's value names, so that `savedKeeping` can pair a label with a value. It is a
 * function because `lang` has to pick the language when the screen or form is drawn, not when the
 * module loads.
 */
const fieldLabels = () => ({
  entryDate: WORDS.date(),
  weather: lang('Weather', 'Hali ya hewa'),
  crewCount: lang('Crew on site', 'Wafanyakazi waliopo'),
  delayHours: lang('Hours lost to delay', 'Saa zilizopotea'),
  plant: lang('Plant on site', 'Mitambo iliyopo'),
  narrative: lang('Work done', 'Kazi iliyofanyika'),
  delays: lang('Delays', 'Ucheleweshaji'),
});

/**
 * Gives a new entry and a stored one the same form shape; without an argument the date is today
 * and the rest is blank. The date is cut to its first ten characters, so '2025-03-04T00:00:00Z'
 * becomes '2025-03-04'. Missing figures become null and not 0, since a crew of 0 is a real answer.
 */
function diaryValues({
  entryDate = today(),
  weather = '',
  plant = '',
  narrative = '',
  delays = '',
  crewCount,
  delayHours,
}: Partial<DiaryEntry> = {}) {
  // Always starts empty, even for a stored entry: it holds only photos picked in this form, not
  // those already saved. The annotation is needed so that the form's values carry `File[]`, as a
  // bare `[]` would not say what it holds.
  const files: File[] = [];
  return {
    files,
    entryDate: entryDate.slice(0, 10),
    weather,
    plant,
    narrative,
    delays,
    crewCount: crewCount ?? null,
    delayHours: delayHours ?? null,
  };
}

/** Made smaller, as a phone's photo often exceeds the limit. A kind that the browser cannot draw goes as it is. */
async function readPhotos(files: readonly File[]): Promise<string[] | { tooLarge: File }> {
  const photos: string[] = [];
  // One at a time: a cheap phone has no room for ten open photos.
  for (const file of files) {
    const smaller = await resizeFile(file, { longestSide: LONGEST_SIDE });
    // The size matters only for a file that could not be made smaller. A 9 MB photo that was
    // resized goes through, while a 9 MB file that was not ends the whole batch, and photos read
    // before it are dropped with it.
    if (!smaller && file.size > MOST_MEGABYTES * MEGABYTE) return { tooLarge: file };
    photos.push(smaller ?? (await readDataUrl(file)) ?? '');
  }
  return photos;
}

/**
 * With `stored` the form edits that entry; without it, it creates one for `project`. The same test
 * picks the title, the request and both messages, so a new difference between the two modes
 * belongs in each of those places.
 */
export function openDiaryForm(project: Project, stored?: DiaryEntry): void {
  // Kept outside the dialog because the success message compares the submitted values with these.
  const initial = diaryValues(stored);
  const labels = fieldLabels();
  void openFormDialog({
    title: stored ? editTitle(formatCalendarDate(stored.entryDate)) : siteDiary(),
    initial,
    record: editedRecord(
      () => companyData.rows('GET /teamwork/projects/:projectId/site-diary', 'entries', { params: project }),
      'diaryId',
      stored,
      diaryValues,
    ),
    // Returning a text in place of a request's result ends the submit with nothing sent, which is
    // how an oversized photo is refused by name.
    async submit({ files, entryDate, weather, plant, narrative, delays, crewCount, delayHours }) {
      const texts = {
        weather: given(weather),
        plant: given(plant),
        narrative: given(narrative),
        delays: given(delays),
      };
      // No picked files gives `undefined` and not an empty list, so an edit that leaves the photos
      // alone does not look like one that supplies an empty set.
      const photos = files.length > 0 ? await readPhotos(files) : undefined;
      // Tells the two results of `readPhotos` apart: an array has no `tooLarge` key, so after this
      // block `photos` is either a list or undefined.
      if (photos && 'tooLarge' in photos) {
        const { name } = photos.tooLarge;
        return lang(`${name} is larger than ${MOST_MEGABYTES} MB.`, `${name} ni kubwa kuliko MB ${MOST_MEGABYTES}.`);
      }
      const body = { entryDate, photos, ...texts, crewCount: given(crewCount), delayHours: given(delayHours) };
      // The whole record is passed as `params`, to fill `:diaryId` or `:projectId` in the path.
      // For an edit, `updates` is true only when no photos go along.
      return stored
        ? companyData.call('PUT /teamwork/site-diary/:diaryId', { params: stored, body, updates: !photos })
        : companyData.call('POST /teamwork/projects/:projectId/site-diary', { params: project, body });
    },
    success: (_, values) =>
      stored ? savedKeeping(initial, values, labels) : lang('Diary entry saved.', 'Kumbukumbu imehifadhiwa.'),
    failure: refusedAs(
      stored ? PROJECT_WORDS.notSaved() : lang('Could not save the entry', 'Imeshindwa kuhifadhi kumbukumbu'),
    ),
    body: ({ fields }) => (
      <>
        <DateField id="pmdDate" field={fields.entryDate} label={labels.entryDate} />
        <TextField
          id="pmdWeather"
          field={fields.weather}
          label={labels.weather}
          placeholder={lang('e.g. rain from 14:00', 'mf. mvua kuanzia 14:00')}
          maxLength={200}
        />
        <NumberField id="pmdCrew" field={fields.crewCount} label={labels.crewCount} min={0} nullable />
        <NumberField id="pmdDelayHours" field={fields.delayHours} label={labels.delayHours} min={0} nullable />
        <TextAreaField id="pmdPlant" field={fields.plant} label={labels.plant} rows={2} wide />
        <TextAreaField id="pmdNarrative" field={fields.narrative} label={labels.narrative} rows={3} wide />
        <TextAreaField id="pmdDelays" field={fields.delays} label={labels.delays} rows={2} wide />
        <FileField
          field={fields.files}
          label={lang('Add photos', 'Ongeza picha')}
          note={lang('The customer sees these in their portal.', 'Mteja huziona kwenye portal yake.')}
          accept="image/*"
          multiple
          wide
        />
      </>
    ),
  });
}

function Diary({ project }: { project: Project }) {
  const entries = companyData.useList('GET /teamwork/projects/:projectId/site-diary', 'entries', {
    params: { projectId: project.projectId },
  });
  const labels = fieldLabels();
  // Tested before the table is drawn, so that a role without access gets a plain explanation
  // instead of the general loading failure. The early return must stay below `useList`, because
  // hooks have to run in the same order on each render.
  if (isForbidden(entries))
    return (
      <Notice>{lang('Your role does not include the site diary.', 'Jukumu lako halijumuishi shajara ya eneo.')}</Notice>
    );
  // An entry without photos hands its column `undefined`, because `||` also replaces 0. The crew
  // and lost-hours columns pass 0 on unchanged, since there it is a recorded figure.
  return (
    <RecordList<DiaryEntry>
      source={entries}
      rowKey={(entry) => entry.diaryId}
      empty={lang('No diary entries yet.', 'Bado hakuna kumbukumbu.')}
      failed={lang('The site diary could not be loaded.', 'Kumbukumbu za siku hazikupakiwa.')}
      rowActions={(entry) => [
        may('recordMeasurement') && { label: WORDS.edit(), run: () => openDiaryForm(project, entry) },
      ]}
      columns={[
        dateColumn(WORDS.date(), (entry) => entry.entryDate, { strong: true }),
        textColumn(labels.weather, (entry) => entry.weather),
        figureColumn(lang('Crew', 'Watu'), (entry) => entry.crewCount, { format: qty }),
        textColumn(lang('Plant', 'Mitambo'), (entry) => entry.plant, { phone: 'hidden' }),
        textColumn(PROJECT_WORDS.progress(), (entry) => entry.narrative, { phone: 'wide' }),
        figureColumn(lang('Photos', 'Picha'), (entry) => entry.photos?.length || undefined, {
          format: qty,
          phone: 'hidden',
        }),
        textColumn(labels.delays, (entry) => entry.delays, { phone: 'double' }),
        figureColumn(lang('Lost h', 'Saa zilizopotea'), (entry) => entry.delayHours, { format: qty, phone: 'hidden' }),
      ]}
    />
  );
}

/**
 * Adding here and editing in `Diary` hang on the same `recordMeasurement` right; a change to one
 * should be made to the other.
 */
export function View() {
  return (
    <ProjectScreen
      title={TITLES.diary()}
      mainAction={may('recordMeasurement') && { label: siteDiary(), run: openDiaryForm }}
      Body={Diary}
    />
  );
}
