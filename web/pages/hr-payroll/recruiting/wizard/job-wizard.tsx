/*
 * Leads a job through five steps to publication in one dialog. createWizard holds the shared
 * state: one form for all steps, the number of the current step and the slug that marks the job as
 * published. Continue submits the form, which saves the part on screen; success moves to the next
 * step, or after the last one stores the slug, and JobWizard then shows PublishedPanel in place of
 * the steps. The components receive this wizard object and keep no copy of its state.
 */
import { signal } from '@preact/signals';
import { Eye, RotateCcw } from 'lucide-preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import type { ServedJob } from '#contract/recruiting/job-requests.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { FormContext } from '#ui/form/form-context.ts';
import { FormMessage } from '#ui/form/form.tsx';
import { mayClose } from '#ui/form/save-hold.ts';
import { createForm, type FormState } from '#ui/form/use-form.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, useCloseGuard } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { Stepper } from '#ui/screen/stepper.tsx';
import { FormBuilder } from '../builders/form-builder.tsx';
import { ScorecardBuilder } from '../builders/scorecard-builder.tsx';
import { StageBuilder } from '../builders/stage-builder.tsx';
import { requisitions } from '../recruiting-records.ts';
import { DescriptionStep } from './description-step.tsx';
import { DetailsStep } from './details-step.tsx';
import { briefOf, jobDraft, STEP_FIELDS, stepDefaults, type JobDraft } from './job-draft.ts';
import { openJobPreview } from './job-preview.tsx';
import { PublishedPanel } from './published-panel.tsx';
import { createStepSaves } from './save-steps.ts';
import './job-wizard.css';

/**
 * Lists the steps in the order that STEP_FIELDS, stepDefaults and the saves also use. They are
 * matched by index alone, so a step that is added or moved must change in all four. Each body is a
 * function, so just the step on screen is built.
 */
const stepsOf = ({ fields, values }: FormState<JobDraft>) => [
  {
    heading: lang('Job Details', 'Taarifa za Kazi'),
    line: lang('The essentials that candidates see first.', 'Mambo ya msingi ambayo waombaji huona kwanza.'),
    body: () => <DetailsStep draft={fields.details} />,
  },
  {
    heading: WORDS.description(),
    line: lang('Say what the work is, whom you need and what you offer.', 'Eleza kazi, unayemhitaji na unachotoa.'),
    body: () => <DescriptionStep draft={fields.posting} picture={fields.picture} />,
  },
  {
    heading: lang('Hiring Stage', 'Hatua za Kuajiri'),
    line: lang(
      'Design the pipeline candidates move through. Drag to reorder, click a stage to edit it.',
      'Panga hatua ambazo waombaji hupitia. Buruta kuzipanga upya, bofya hatua kuihariri.',
    ),
    // The brief is made from the values in the form, so this step and the two after it work from
    // the title and description as they now stand.
    body: () => <StageBuilder draft={fields.pipeline} brief={briefOf(values)} />,
  },
  {
    heading: lang('Scorecard', 'Kadi ya Alama'),
    line: lang(
      'Agree how interviewers weigh each candidate.',
      'Kubalianeni jinsi wasaili watakavyompima kila mwombaji.',
    ),
    body: () => <ScorecardBuilder draft={fields.scorecard} brief={briefOf(values)} />,
  },
  {
    heading: lang('Application Form', 'Fomu ya Maombi'),
    line: lang(
      'Build the form applicants fill in. The live preview on the right updates as you edit.',
      'Tengeneza fomu ambayo waombaji hujaza. Mwonekano wa kulia hubadilika unapohariri.',
    ),
    body: () => <FormBuilder draft={fields.form} brief={briefOf(values)} />,
  },
];

/** Each step sends all of its part. The pipeline and what follows it are made anew. */
function storedParts(job: ServedJob): Partial<JobDraft> {
  const { details, posting } = jobDraft(job);
  return { details, posting };
}

/** One form holds every step. Submitting it saves the step on screen, and only a success moves on. */
function createWizard(job?: ServedJob) {
  const step = signal(0);
  // Undefined means not yet published. An empty string means published without a slug, so readers
  // compare with undefined and do not test for truth.
  const publishedSlug = signal<string | undefined>(undefined);
  const saves = createStepSaves(job);
  const isLastStep = () => step.value === saves.length - 1;
  const form = createForm<JobDraft, { publicSlug?: string }>({
    initial: jobDraft(job),
    record: editedRecord(requisitions, 'requisitionId', job, storedParts),
    // Names the members of the draft that belong to the current step, read anew at each call
    // because the step changes. A step outside the list has none.
    part: () => STEP_FIELDS[step.value] ?? [],
    // The save receives the whole draft, and the step number picks which save runs.
    submit: (draft) => saves[step.value]?.(draft),
    // A reply without publicSlug counts as an empty slug, so the last step still ends in the
    // published panel.
    onSaved({ publicSlug = '' }, _sent, warning) {
      // What was corrected too late for an earlier save is still to be stored, by the next press.
      if (warning) return;
      if (isLastStep()) publishedSlug.value = publicSlug;
      else step.value += 1;
    },
  });

  // Does nothing during a save, because onSaved adds 1 to whatever step is current. Going from
  // step 3 back to 1 in the middle of a save would then land on 2 and not on 4.
  function goBack(earlier: number) {
    if (!form.busy.value) step.value = earlier;
  }

  // Puts back the defaults of a new job, even when an existing job is being edited, and not what
  // that job has stored. The values and the step are read after the answer, so they are those of
  // that moment.
  async function reset() {
    const question = lang(
      'Reset this step to defaults? Unsaved edits on this step will be lost.',
      'Rudisha hatua hii kama ilivyokuwa mwanzo? Mabadiliko yasiyohifadhiwa yatapotea.',
    );
    if (await vxConfirm(question)) form.set(stepDefaults(form.values, step.value));
  }

  // replacesForm is settled from the job as it was given, so the warning on the last step concerns
  // a form that existed before the wizard opened.
  return { form, step, publishedSlug, replacesForm: Boolean(job?.applyFormId), isLastStep, goBack, reset };
}

type WizardProps = { wizard: ReturnType<typeof createWizard> };

/**
 * The order decides: published wins over saving, and saving over saved. With none of them there is
 * no badge.
 */
function SavedBadge({ wizard: { form, publishedSlug } }: WizardProps) {
  if (publishedSlug.value !== undefined) return <Badge tone="success">{lang('Published', 'Imechapishwa')}</Badge>;
  if (form.busy.value) return <Badge>{WORDS.saving()}</Badge>;
  return form.saved.value ? <Badge tone="success">{lang('Saved', 'Imehifadhiwa')}</Badge> : null;
}

/**
 * Holds the messages and buttons under the steps. Back is left out on step 0. Preview reads the
 * form's values, so it includes edits that are not saved yet. On the last step the main button
 * changes to Publish, though it calls the same submit.
 */
function BottomBar({ wizard }: WizardProps) {
  const { form, step } = wizard;
  const isLast = wizard.isLastStep();
  return (
    <>
      <FormMessage form={form} />
      <Button variant="ghost" icon={RotateCcw} onClick={() => void wizard.reset()}>
        {lang('Reset', 'Rudisha')}
      </Button>
      <Button class="wizard-preview" variant="ghost" icon={Eye} onClick={() => openJobPreview(form.values)}>
        {lang('Preview', 'Mwonekano')}
      </Button>
      {step.value > 0 && <Button onClick={() => wizard.goBack(step.value - 1)}>{WORDS.back()}</Button>}
      <Button
        id="wzContinue"
        variant="primary"
        busyLabel={isLast ? lang('Publishing…', 'Inachapisha…') : undefined}
        onClick={form.submit}
      >
        {isLast ? lang('Publish', 'Chapisha') : lang('Continue', 'Endelea')}
      </Button>
    </>
  );
}

/**
 * Shows the stepper, heading and body of the current step, and gives the form to the controls
 * through FormContext. The key on the Stack makes each step start with fresh elements and local
 * state. The heading has tabIndex -1 so that code can focus it while Tab passes it by.
 */
function CurrentStep({ wizard: { form, step, goBack, isLastStep, replacesForm } }: WizardProps) {
  const steps = stepsOf(form);
  const current = steps[step.value];
  const heading = useRef<HTMLHeadingElement>(null);
  // A new step is read from its top, by eye and by keyboard.
  useLayoutEffect(() => heading.current?.focus(), [step.value]);
  return (
    <FormContext.Provider value={form}>
      <Stepper steps={steps.map(({ heading }) => heading)} current={step.value} onSelect={goBack} />
      <Stack key={step.value} id="wzMain" class="wizard-step">
        <div>
          <h3 ref={heading} tabIndex={-1}>
            {current?.heading}
          </h3>
          <p class="muted">{current?.line}</p>
        </div>
        {replacesForm && isLastStep() && (
          <Notice tone="warning">
            {lang(
              'Publishing gives the job this form in place of its present one. To keep that one, close now: your other changes are saved.',
              'Ukichapisha, fomu hii itachukua nafasi ya iliyopo. Ili kubaki na iliyopo, funga sasa: mabadiliko mengine yamehifadhiwa.',
            )}
          </Notice>
        )}
        {current?.body()}
      </Stack>
    </FormContext.Provider>
  );
}

/**
 * Once a slug is set, even an empty one, the panel replaces the steps and the bottom bar goes, so
 * Publish cannot be pressed again.
 */
function JobWizard({ wizard }: WizardProps) {
  const { form } = wizard;
  const slug = wizard.publishedSlug.value;
  // Closing the dialog is put to mayClose, while the guard below reports whether the form has
  // unsaved edits.
  useCloseGuard(() => mayClose(form));
  useUnsavedGuard(() => form.dirty.value);
  return (
    <Dialog
      title={lang('Create Job', 'Unda Kazi')}
      class="job-wizard"
      size="wide"
      actions={<SavedBadge wizard={wizard} />}
      footer={slug === undefined && <BottomBar wizard={wizard} />}
    >
      {slug === undefined ? (
        <CurrentStep wizard={wizard} />
      ) : (
        <PublishedPanel title={form.values.details.title.trim()} slug={slug} />
      )}
    </Dialog>
  );
}

/** Takes a new job, or the given one, from its details to the careers board. */
export function openCreateJobWizard(job?: ServedJob): void {
  // Made once, outside the render function. Inside it, each new render would begin another wizard
  // and lose the step and the edits.
  const wizard = createWizard(job);
  void openDialog(() => <JobWizard wizard={wizard} />);
}
