/*
 * Shows the quick setup as a dialog that goes through the steps of STEP_KEYS, one at a time, over
 * a single form. openWizard opens the dialog, Wizard waits for the tenant's settings, and Steps
 * then holds the current step number in a signal. Saving runs saveStep for the current step, marks
 * it complete and moves on; skipping moves on without saving. Moving past the last step, like
 * skipping the rest, ends in finish, which closes the dialog. After that openWizard records that
 * the wizard has been seen.
 */
import { useSignal } from '@preact/signals';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { lang } from '#core/language.ts';
import { useResource } from '#core/requests/resource.ts';
import { tenant } from '#core/session/session-store.ts';
import { saveTenantSettings, tenantSettings } from '#core/tenant-settings.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { FormContext } from '#ui/form/form-context.ts';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { FormMessage, SubmitButton } from '#ui/form/form.tsx';
import { mayClose } from '#ui/form/save-hold.ts';
import { useForm } from '#ui/form/use-form.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, useCloseGuard } from '#ui/overlay/open-dialog.tsx';
import { confirmDiscard, useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { announceProgress, markComplete, STEP_KEYS, wizardDone } from './setup-progress.ts';
import { wizardSteps } from './wizard-steps.tsx';
import { saveStep, STEP_FIELDS, wizardValuesOf } from './wizard-values.ts';

const title = () => lang('Quick Setup', 'Usanidi wa Haraka');

interface WizardProps {
  startStep: number;
  close: () => void;
}

function Steps({ settings, startStep, close }: WizardProps & { settings: TenantSettings }) {
  // Steps count from 1, so a startStep of 0 opens the first step and one beyond the list opens the
  // last. The list index is therefore always step.value - 1.
  const step = useSignal(Math.min(Math.max(startStep, 1), STEP_KEYS.length));
  const key = STEP_KEYS[step.value - 1] ?? 'branding';
  const isLast = step.value === STEP_KEYS.length;
  const { Body, ...heading } = wizardSteps()[key];

  async function finish() {
    // Declining the question leaves the dialog open with nothing marked, so it has to come before
    // markComplete.
    if (form.dirty.value && !(await confirmDiscard())) return;
    // The current step and those after it count as complete, though they were not saved: from step
    // 3, slice(2) takes the third to the last. Steps skipped earlier are not included.
    markComplete(...STEP_KEYS.slice(step.value - 1));
    close();
  }

  function goTo(next: number) {
    // A number past the end is not stored in the signal. Both saving and skipping the last step
    // arrive here and finish the wizard.
    if (next > STEP_KEYS.length) return void finish();
    // The values are taken before the reset and put back after it, so what was typed but not saved
    // survives a move to another step.
    const typed = form.values;
    form.reset();
    form.set(typed);
    step.value = next;
    return undefined;
  }

  const form = useForm({
    initial: wizardValuesOf(settings, tenant.value),
    record: editedSettings(tenantSettings, settings, (stored) => wizardValuesOf(stored, tenant.value)),
    // A function, because the form outlives the step: the fields in question change with key while
    // the form stays the same.
    part: () => STEP_FIELDS[key],
    // A failed save hands the form a worded message in place of the result.
    async submit(values) {
      const result = await saveStep(key, values);
      return result.ok
        ? result
        : lang('Could not save. Check your connection.', 'Imeshindwa kuhifadhi. Angalia mtandao wako.');
    },
    onSaved(_data, { paymentText }) {
      // Saving the bank step with a blank text moves on but does not mark the step complete, so it
      // still counts as not done.
      if (key !== 'bank' || paymentText.trim()) markComplete(key);
      goTo(step.value + 1);
    },
  });
  const busy = form.busy.value;
  useCloseGuard(() => mayClose(form));
  useUnsavedGuard(() => form.dirty.value);

  const position = lang(`Step ${step.value} of ${STEP_KEYS.length}`, `Hatua ${step.value} kati ya ${STEP_KEYS.length}`);
  const skipTheRest = !isLast && (
    <Button id="vxob-skip-rest" variant="ghost" size="small" disabled={busy} onClick={() => void finish()}>
      {lang('Skip the rest', 'Ruka zilizobaki')}
    </Button>
  );
  const footer = (
    <>
      {step.value > 1 && (
        <Button id="vxob-back" variant="ghost" disabled={busy} onClick={() => goTo(step.value - 1)}>
          {WORDS.back()}
        </Button>
      )}
      <Button id="vxob-skip" disabled={busy} onClick={() => goTo(step.value + 1)}>
        {isLast ? lang('Skip & finish', 'Ruka na umalize') : lang('Skip this step', 'Ruka hatua hii')}
      </Button>
      <SubmitButton id="vxob-next" of={form} busyLabel={lang('Saving...', 'Inahifadhi...')}>
        {isLast ? lang('Finish', 'Maliza') : lang('Save & Next', 'Hifadhi na Uendelee')}
      </SubmitButton>
    </>
  );

  return (
    <Dialog title={title()} description={position} actions={skipTheRest} footer={footer} onSubmit={form.submit}>
      <Progress label={position} value={step.value} max={STEP_KEYS.length} />
      <ItemList>
        <Item leading={<IconBox icon={heading.icon} />} title={<h3>{heading.title}</h3>} detail={heading.line} />
      </ItemList>
      <FormContext.Provider value={form}>
        <FormGrid>
          <Body fields={form.fields} />
        </FormGrid>
      </FormContext.Provider>
      <FormMessage form={form} />
    </Dialog>
  );
}

/** No step is shown before the settings have been read: its save would write blanks over them. */
function Wizard(props: WizardProps) {
  const settings = useResource(() => tenantSettings.load());
  if (settings.data) return <Steps {...props} settings={settings.data} />;
  // Reached only while there are no settings, so Loaded has just the wait or the failure to show
  // and its child renders nothing.
  return (
    <Dialog title={title()}>
      <Loaded resource={settings} failed={lang('Could not load the settings.', 'Imeshindwa kupakia mipangilio.')}>
        {() => null}
      </Loaded>
    </Dialog>
  );
}

/** However it is left, the wizard has been seen: it no longer opens by itself, here or on the company's other devices. */
export async function openWizard(startStep: number): Promise<void> {
  // The lines below wait until the dialog has closed, whether by finishing or by dismissal.
  await openDialog((close) => <Wizard startStep={startStep} close={close} />);
  wizardDone.write('1');
  announceProgress();
  // A date that is already stored is kept, so it tells of the first dismissal. If the settings
  // never loaded, no date is sent. The save is not awaited, so callers neither wait for it nor
  // learn how it ended.
  if (tenantSettings.data && !tenantSettings.data.onboardingWizardDismissedAt) {
    void saveTenantSettings({ onboardingWizardDismissedAt: new Date().toISOString() });
  }
}
