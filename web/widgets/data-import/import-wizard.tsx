/*
 * Walks the user through three steps in one dialog: choosing a file, matching its columns, and
 * reviewing the records before import. The stage signal holds the current step with the data that
 * step needs, while the mapping sits in its own signal so that it survives moves between steps.
 * Reading a file fills the mapping and leads to the map step; leaving that step builds records,
 * and leaving the preview sends them. A successful import closes the dialog with its outcome, and
 * a failure stays on screen beside the same records.
 */
import { useSignal } from '@preact/signals';
import { useState } from 'preact/hooks';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { fail, failureText } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { addToToast } from '#ui/feedback/toast.tsx';
import { createFormSave } from '#ui/form/form-save.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stepper } from '#ui/screen/stepper.tsx';
import { buildRecords, type BuiltRecords } from './build-records.ts';
import { guessMapping, headsRequired } from './guess-mapping.ts';
import { ImportFileZone } from './import-file-zone.tsx';
import { type ImportRecord, type ImportSpec, type Mapping, type ParsedFile, shownLabel } from './import-spec.ts';
import { MapStep } from './map-step.tsx';
import { parseFile } from './parse-file.ts';
import { PreviewStep } from './preview-step.tsx';
import { TemplateButtons } from './template-buttons.tsx';
import { templateOf } from './template.ts';
import './data-import.css';

/**
 * The order matches the labels given to the Stepper, which gets its position by index: 'map' is 1.
 */
const STEPS = ['file', 'map', 'preview'] as const;

/**
 * The file step may still hold a parsed file after Back, so Next can return to the map step
 * without reading it again. The later steps cannot exist without one.
 */
type Stage =
  | { step: 'file'; file?: ParsedFile }
  | { step: 'map'; file: ParsedFile }
  | ({ step: 'preview'; file: ParsedFile; answer?: string | undefined } & BuiltRecords);

interface Batch extends BuiltRecords {
  fileName: string;
  mapping: Mapping;
  answer: string | undefined;
}

interface WizardProps<Outcome> {
  spec: ImportSpec<Outcome>;
  onImported: (done: { outcome: Outcome; records: ImportRecord[] }) => void;
}

function ImportWizard<Outcome>({ spec, onImported }: WizardProps<Outcome>) {
  const stage = useSignal<Stage>({ step: 'file' });
  const mapping = useSignal<Mapping>({});
  // Shared by reading and importing. Without a percent the work has a label but no known share
  // done.
  const work = useSignal<{ label: string; percent?: number } | undefined>(undefined);
  const failure = useSignal('');

  const now = stage.value;
  const count = now.step === 'preview' ? now.records.length : 0;
  // The step is checked too, because work is also set while a file is being read. During an import
  // this locks Back and closing the dialog.
  const isImporting = now.step === 'preview' && Boolean(work.value);

  // Clears the failure first, so that a message from one step does not follow the user to the
  // next.
  function goTo(next: Stage) {
    failure.value = '';
    stage.value = next;
  }

  // On failure the stage is left alone, so a file read earlier can still be used with its mapping.
  async function read(chosen: File) {
    failure.value = '';
    work.value = { label: lang(`Reading ${chosen.name}…`, `Inasoma ${chosen.name}…`) };
    // No understood headings are passed, so parseFile does not refuse a table whose headings are
    // unknown; it falls back to the likely ones and the user matches them by hand.
    const parsed = await parseFile(chosen, { isNeeded: (heading) => headsRequired(spec.columns, heading) });
    work.value = undefined;
    if (parsed.ok) {
      // Replaces the whole mapping, including choices made by hand for an earlier file.
      mapping.value = guessMapping(spec.columns, parsed.data.headers, parsed.data.rows);
      goTo({ step: 'map', file: parsed.data });
    } else {
      failure.value = failureText(parsed);
    }
  }

  // Held in state so that one save lasts for the life of the dialog instead of being created on
  // each render. A retry after a failure then goes through the same save, which sendInPortions
  // relies on to skip stored portions.
  const [save] = useState(() =>
    createFormSave(({ records, ...file }: Batch) => {
      const label = lang(`Importing ${counted(records.length, 'record')}…`, `Inaingiza rekodi ${records.length}…`);
      // The &&= updates progress only while work is shown, so a late report cannot bring the bar
      // back. With 200 of 500 records done, percent is 40.
      const onProgress = (done: number) => void (work.value &&= { label, percent: (done / records.length) * 100 });
      work.value = { label };
      return spec
        .onImport(records, { ...file, onProgress })
        .catch((error: unknown) => fail(error instanceof Error ? error.message : ''));
    }),
  );

  async function send(batch: Batch) {
    failure.value = '';
    work.value = { label: lang('Importing…', 'Inaingiza…') };
    const { outcome, sent, warning } = await save(batch);
    work.value = undefined;
    if (typeof outcome === 'object' && outcome.ok) {
      if (warning) addToToast(warning, 'warning');
      onImported({ outcome: outcome.data, records: sent.records });
    } else {
      const fallback = lang('The import failed.', 'Imeshindwa kuingiza.');
      // An object here is a failed result; otherwise the outcome is itself the text to show, or
      // undefined, which gives the fallback.
      failure.value = typeof outcome === 'object' ? failureText(outcome, fallback) : (outcome ?? fallback);
    }
  }

  /** Why this step cannot be left by Next. */
  function obstacle(): string {
    if (now.step === 'preview' && count === 0) {
      return lang(
        'Nothing to import — go back and check the mapping, or correct the rows in your file.',
        'Hakuna cha kuingiza — rudi ukague ulinganisho, au sahihisha mistari kwenye faili lako.',
      );
    }
    // Only null counts as unmatched, the value MapStep writes for a column that is not in the
    // file.
    const needed = spec.columns.filter(({ key, required }) => required && mapping.value[key] === null);
    if (now.step !== 'map' || needed.length === 0) return '';
    return lang('Still needed: ', 'Bado inahitajika: ') + needed.map(shownLabel).join(', ');
  }

  // Here now is the stage of the render that made this handler. It does not change when goTo runs,
  // so one click cannot fall through into the following step.
  async function next() {
    if (now.step === 'file' && now.file) goTo({ step: 'map', file: now.file });
    // Records are rebuilt on each entry to the preview, so a mapping changed after Back takes
    // effect.
    if (now.step === 'map') goTo({ step: 'preview', file: now.file, ...buildRecords(spec, now.file, mapping.value) });
    if (now.step === 'preview') {
      const { records, rows, issues, file } = now;
      // An answer kept from a failed attempt is reused, so a retry does not ask again. Going back
      // drops it, since the records may then differ.
      const answer = now.answer ?? (await spec.ask?.(records));
      // An undefined answer to a question means the user backed out, and the preview stays.
      // Without spec.ask, undefined is normal and the import goes on.
      if (spec.ask && answer === undefined) return;
      stage.value = { ...now, answer };
      await send({ records, rows, issues, answer, fileName: file.name, mapping: mapping.value });
    }
  }

  const nextLabels = {
    file: lang('Next', 'Endelea'),
    map: lang('Preview', 'Hakiki'),
    preview: lang(
      `Import ${spec.noun ? counted(count, spec.noun) : count}`,
      `Ingiza ${spec.nounSw ?? 'rekodi'} ${count}`,
    ),
  };
  // A failure takes precedence over the reason Next is disabled.
  const problem = failure.value || obstacle();

  const footer = (
    <>
      <div class="vdt-status" role="status">
        {problem && <Notice tone="danger">{problem}</Notice>}
        {work.value && <Progress label={work.value.label} value={work.value.percent} detail="" />}
      </div>
      {now.step !== 'file' && (
        <Button
          disabled={isImporting}
          onClick={() => goTo({ step: now.step === 'map' ? 'file' : 'map', file: now.file })}
        >
          {WORDS.back()}
        </Button>
      )}
      <Button
        variant="primary"
        disabled={!now.file || Boolean(obstacle())}
        busyLabel={isImporting ? lang('Importing…', 'Inaingiza…') : undefined}
        onClick={next}
      >
        {nextLabels[now.step]}
      </Button>
    </>
  );

  const template = templateOf(spec);
  return (
    <Dialog title={template.heading} size="large" dismissible={!isImporting} footer={footer}>
      <Stepper
        steps={[lang('Choose file', 'Chagua faili'), lang('Match columns', 'Linganisha safu'), lang('Review', 'Kagua')]}
        current={STEPS.indexOf(now.step)}
      />
      {now.step === 'file' && (
        <>
          <ImportFileZone large chosen={now.file?.name} disabled={Boolean(work.value)} onFile={read} />
          <TemplateButtons template={template} downloadSample={spec.downloadSample} />
          {spec.intro && <p class="muted">{spec.intro}</p>}
        </>
      )}
      {now.step === 'map' && <MapStep columns={spec.columns} file={now.file} mapping={mapping} />}
      {now.step === 'preview' && <PreviewStep {...now} shape={spec} mapping={mapping.value} />}
    </Dialog>
  );
}

/** Turns a spreadsheet into the caller's records. Resolves with the import's outcome, or nothing when closed. */
export async function openImportWizard<Outcome>(spec: ImportSpec<Outcome>): Promise<Outcome | undefined> {
  const done = await openDialog<{ outcome: Outcome; records: ImportRecord[] }>((close) => (
    <ImportWizard spec={spec} onImported={close} />
  ));
  // Skipped when the dialog closes without an import.
  if (done) spec.onDone?.(done.outcome, done.records);
  return done?.outcome;
}

// Lets scripts that do not import this module open the wizard through the global object.
Object.assign(globalThis, { VexlaDataImport: { open: openImportWizard } });
