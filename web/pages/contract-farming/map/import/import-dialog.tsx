/*
 * Takes a KML or KMZ file from the reader's choice to a saved farm map. The file is read and
 * parsed, each shape gets suggested settings, and a form lets the reader correct them before
 * anything is saved. A shape's position in the parsed list is its identity throughout: it finds
 * the row to edit and names the boundary, with -1 for none. The rows must therefore keep their
 * order while the form is open.
 */
import { crossesItself } from '#contract/farming/map/geometry.ts';
import { USE_TYPES } from '#contract/farming/map/land-use.ts';
import { isArea, isInUseFolder, largestOf } from '#contract/farming/map/land-zone.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import type { Column } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { FARM_WORDS } from '../../manage/terms.ts';
import { findRecord } from '../../store/farm-store.ts';
import { crossingText } from '../boundary/boundary-sketch.tsx';
import { chooseFarm } from '../map-state.ts';
import { kindLabel, landUseLabel, MAP_WORDS, measureOf } from '../map-words.ts';
import { notLinkedText } from '../zone-actions.ts';
import { type ImportFeature, LONGEST_NAME, parseKml } from './parse-kml.ts';
import { readMapFile } from './read-map-file.ts';
import { type ImportChoices, type ImportOutcome, type ImportRow, saveImport } from './save-import.ts';

/**
 * Areas of these uses may be suggested as plots; for other uses only the sub-plot wording leads to
 * a record.
 */
const FARMED_USES = new Set(['cultivation', 'vegetables', 'orchard', 'banana', 'fodder', 'nursery']);
const READING_MS = 1500;
/**
 * Longer than the reading notice, because a warning may join several sentences.
 */
const WARNING_MS = 12_000;

/**
 * The place is added for display only and equals the row's index in the form's rows.
 */
type NumberedRow = ImportRow & { place: number };

/**
 * Guesses from the words in a shape's folder path and name, in English or Swahili. The reader can
 * change each guess in the form.
 */
function suggestedChoices(features: ImportFeature[]): ImportChoices {
  const pathOf = ({ layer = '', name }: ImportFeature) => `${layer} ${name}`;
  const isSuperseded = (feature: ImportFeature) => /superseded|obsolete|imefutwa/i.test(pathOf(feature));
  // Superseded areas are left out here so that an old perimeter cannot be taken for the boundary,
  // however large it is.
  const areas = features.filter((feature) => isArea(feature) && !isSuperseded(feature));
  // Several areas may carry such a word, so the largest is taken: a field called "Plot 2 boundary"
  // gives way to the farm's perimeter.
  const boundary = largestOf(areas.filter((area) => /boundary|perimeter|mpaka/i.test(pathOf(area))));

  function recordFor(feature: ImportFeature): ImportRow['asRecord'] {
    if (!isArea(feature) || feature === boundary) return '';
    // Must come before the plot test, since "Sub-plot 3" also contains the separate word "plot"
    // and would be recorded as a plot.
    if (/sub-?\s?plot/i.test(pathOf(feature))) return 'subplot';
    // The use alone is not enough: a banana area becomes a plot if it lies in a use folder or is
    // called something like "Plot 4", and otherwise stays on the map only.
    return FARMED_USES.has(feature.useType) && (isInUseFolder(feature) || /\bplots?\b/i.test(pathOf(feature)))
      ? 'plot'
      : '';
  }

  // Rows are made in the order of the features, so the index stored for the boundary fits both
  // lists.
  return {
    rows: features.map((feature) => ({
      feature,
      // The boundary is drawn as the farm's own, and as an area it would count every acre twice.
      isIncluded: !isSuperseded(feature) && (feature !== boundary || feature.useType === 'parcel'),
      name: feature.name,
      useType: feature.useType,
      asRecord: recordFor(feature),
    })),
    boundary: boundary ? features.indexOf(boundary) : -1,
    updateSize: true,
  };
}

function columnsOf(form: FormState<ImportChoices, ImportOutcome>): Column<NumberedRow>[] {
  // Replaces one row with a changed copy and keeps the others as they are. Editing place 2 gives a
  // new list in which only the third row is a new object.
  const change = ({ place }: NumberedRow, changes: Partial<ImportRow>) =>
    form.set({ rows: form.values.rows.map((row, index) => (index === place ? { ...row, ...changes } : row)) });
  const [include, record] = [lang('Include', 'Jumuisha'), lang('Record', 'Rekodi')];
  const uses = USE_TYPES.map(({ key }) => ({ value: key, label: landUseLabel(key) }));
  const records = [
    { value: '', label: lang('Map only', 'Ramani tu') },
    { value: 'plot', label: FARM_WORDS.plot() },
    { value: 'subplot', label: lang('Sub-plot', 'Kitalu kidogo') },
  ] as const;
  return [
    {
      header: include,
      cell: (row) => (
        <CheckboxField
          aria-label={include}
          value={row.isIncluded}
          onChange={(isIncluded) => change(row, { isIncluded })}
        />
      ),
    },
    {
      header: WORDS.name(),
      phone: 'title',
      width: '30%',
      detail: ({ feature }) => feature.layer,
      cell: (row) => (
        <TextField
          aria-label={WORDS.name()}
          maxLength={LONGEST_NAME}
          value={row.name}
          onChange={(name) => change(row, { name })}
        />
      ),
    },
    {
      header: MAP_WORDS.landUse(),
      phone: 'double',
      // Only an area has a use to choose; a line or a point shows its kind instead.
      cell: (row) =>
        isArea(row.feature) ? (
          <SelectField<string>
            aria-label={MAP_WORDS.landUse()}
            options={uses}
            value={row.useType}
            onChange={(useType) => change(row, { useType })}
          />
        ) : (
          kindLabel(row.feature)
        ),
    },
    {
      header: MAP_WORDS.area(),
      phone: 'wide',
      cell: ({ feature }) => measureOf(feature),
      // The first ring is the outline and the rest are holes, so three rings read as 2 holes.
      detail: ({ feature }) =>
        isArea(feature) && feature.geometry.length > 1
          ? lang(`${feature.geometry.length - 1} hole(s)`, `tundu ${feature.geometry.length - 1}`)
          : '',
    },
    {
      header: record,
      phone: 'double',
      // Lines and points cannot become plots, so their cell stays empty.
      cell: (row) =>
        isArea(row.feature) && (
          <SelectField<ImportRow['asRecord']>
            aria-label={record}
            options={records}
            value={row.asRecord}
            onChange={(asRecord) => change(row, { asRecord })}
          />
        ),
    },
    {
      header: MAP_WORDS.boundary(),
      // The form holds one index, so ticking a second area moves the boundary there and unticks
      // the first. Unticking sets -1. Neither changes whether the row is included or what record
      // it makes.
      cell: ({ feature, place }) =>
        isArea(feature) && (
          <CheckboxField
            aria-label={MAP_WORDS.boundary()}
            value={form.values.boundary === place}
            onChange={(isChosen) => form.set({ boundary: isChosen ? place : -1 })}
          />
        ),
    },
  ];
}

/**
 * Tells what was saved and what was not in a single toast. A refused boundary or an unlinked zone
 * does not undo the import, so the counts are still given first.
 */
function report({ features, plots, subPlots, boundary, unlinked }: ImportOutcome): void {
  const problems = unlinked.map(notLinkedText);
  if (boundary === 'refused') {
    problems.push(
      lang(
        'The map was saved, but the farm boundary could not be updated.',
        'Ramani imehifadhiwa, lakini mpaka wa shamba haukusasishwa.',
      ),
    );
  }
  // Parts that do not apply are empty strings. Plots and sub-plots appear together, so 0 plots and
  // 2 sub-plots still shows both counts.
  const saved = [
    lang(`Farm map saved: ${counted(features, 'feature')}`, `Ramani imehifadhiwa: vipengele ${features}`),
    boundary === 'set' ? lang(' + boundary', ' + mpaka') : '',
    plots + subPlots > 0
      ? lang(
          ` · ${counted(plots, 'plot')}, ${counted(subPlots, 'sub-plot')}`,
          ` · vitalu ${plots}, vitalu vidogo ${subPlots}`,
        )
      : '',
  ].join('');
  // Any problem turns the whole message into a warning that stays for 12 seconds.
  if (problems.length === 0) toast(`${saved}.`);
  else toast([`${saved}.`, ...problems].join(' '), 'warning', { duration: WARNING_MS });
}

/** What the reader should know before the map is stored. */
function warningsFor({ features, unread }: ReturnType<typeof parseKml>): string[] {
  // Each ring is tested, holes included. Lines are left out, as a path may cross itself without
  // spoiling an area.
  const crossing = features.filter((feature) => isArea(feature) && feature.geometry.some(crossesItself));
  // A condition that does not hold leaves false in the list, which the filter removes; with
  // nothing to warn of, the list is empty.
  return [
    unread > 0 &&
      lang(
        `${counted(unread, 'shape')} in this file could not be read and will be missing.`,
        `Maumbo ${unread} kwenye faili hili hayakusomeka na hayatakuwepo.`,
      ),
    crossing.length > 0 && `${crossing.map(({ name }) => name).join(', ')}: ${crossingText()}`,
  ].filter((text) => text !== false);
}

/**
 * Shows the form and waits for it to close. Nothing is stored unless the reader submits.
 */
async function preview(farmId: string, fileName: string, read: ReturnType<typeof parseKml>): Promise<void> {
  const { features } = read;
  const warnings = warningsFor(read);
  // The form compares its values as JSON at every edit, and the shapes, which never change, may be megabytes.
  const initial = suggestedChoices(features.map((feature) => Object.assign(feature, { toJSON: () => feature.group })));
  // The parsed features themselves were given a toJSON, not copies of them, so from here on
  // JSON.stringify writes a feature as its bare group number. Code that needs the shape must read
  // its fields.
  const outcome = await openFormDialog({
    title: lang('Import farm map', 'Ingiza ramani ya shamba'),
    description: `${fileName} → ${findRecord('farms', farmId)?.name}`,
    size: 'wide',
    columns: 1,
    initial,
    submit: (choices) => saveImport(farmId, choices),
    // Rows are keyed by place because names may repeat and change while being typed. The size box
    // is disabled when no boundary is chosen, as there is no area to take the size from.
    body: (form) => (
      <>
        {warnings.map((text) => (
          <Notice key={text} tone="warning">
            {text}
          </Notice>
        ))}
        <RecordList<NumberedRow>
          search={false}
          source={form.values.rows.map((row, place) => ({ ...row, place }))}
          rowKey={({ place }) => String(place)}
          columns={columnsOf(form)}
        />
        <CheckboxField
          id="cfmSetSize"
          label={lang("Set the farm's size from the boundary", 'Weka ukubwa wa shamba kutokana na mpaka')}
          disabled={form.values.boundary < 0}
          field={form.fields.updateSize}
        />
      </>
    ),
    // A chosen boundary is enough by itself. A file that holds only a perimeter may start with no
    // row ticked, and it can still be imported.
    validate: ({ rows, boundary }) =>
      boundary < 0 &&
      !rows.some(({ isIncluded }) => isIncluded) &&
      lang('Include at least one shape.', 'Jumuisha angalau umbo moja.'),
  });
  // No outcome means that the form was closed without saving, so the chosen farm stays as it was.
  if (!outcome) return;
  chooseFarm(farmId);
  report(outcome);
}

/**
 * The entry point: checks the file's ending, reads it, then hands over to the preview. A file that
 * cannot be read ends in a dialog, which stays until closed, and not in a passing toast.
 */
export async function importFile(farmId: string, file: File): Promise<void> {
  // The case of the ending does not matter, so "Farm.KMZ" passes. Only the name is tested here;
  // the content is judged by the reading below.
  if (!/\.km[lz]$/i.test(file.name))
    return toast(lang('Choose a .kml or .kmz file.', 'Chagua faili la .kml au .kmz.'), 'error');
  toast(lang(`Reading ${file.name}…`, `Inasoma ${file.name}…`), 'info', { duration: READING_MS });
  // Declared outside the try so that the preview can run after it. An error in the preview or the
  // saving is then not reported as an unreadable file.
  let read: ReturnType<typeof parseKml>;
  try {
    // The await matters: without it a failed read would not be caught here.
    read = parseKml(await readMapFile(file));
  } catch (error) {
    return openDialog(() => (
      <Dialog
        size="small"
        title={lang('Could not read the map', 'Imeshindwa kusoma ramani')}
        footer={<CancelButton>{WORDS.close()}</CancelButton>}
      >
        <p>{error instanceof Error ? error.message : String(error)}</p>
      </Dialog>
    ));
  }
  return preview(farmId, file.name, read);
}
