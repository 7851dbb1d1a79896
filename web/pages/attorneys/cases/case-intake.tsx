/*
 * Opens a new case from a short form, offered both as a dialog and as a screen of its own.
 * intakeForm gives both the same starting values, conflict rule and submit step, and IntakeFields
 * draws the same inputs. Submitting goes through createCase, which asks for confirmation when no
 * conflict check is linked. Either way, success ends in a message and the new case being opened.
 */
import { useState } from 'preact/hooks';
import type { ConflictCheck } from '#contract/attorneys/firm.ts';
import { lang } from '#core/language.ts';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { Form } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { type FormOptions, type FormState, useForm } from '#ui/form/use-form.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { IntakeScreening } from '../conflicts/screening.tsx';
import { firm, serviceTypes } from '../firm-data.ts';
import { conflictBlockedText, firmFailure, titleNeeded } from '../firm-failures.ts';
import { textsToSend } from '../form-values.ts';
import { openCase } from '../open-case.ts';
import { ClientPicker, ServiceTypePicker } from '../pickers/record-pickers.tsx';

interface Intake {
  title: string;
  serviceTypeId: string;
  clientId: string;
  trackProgress: boolean;
  /** It is a value of the form, so one person's clearance never reaches the next case. */
  check: ConflictCheck | undefined;
}

const BLANK: Intake = { title: '', serviceTypeId: '', clientId: '', trackProgress: true, check: undefined };

/**
 * Gives 0 while the service types have no data, for an empty or unknown id, and for a type without
 * a milestone template. The progress tick box is hidden in all these cases.
 */
const stepCount = (id: string) =>
  serviceTypes.data?.find(({ serviceTypeId }) => serviceTypeId === id)?.milestoneTemplate?.length ?? 0;

async function createCase({ title, serviceTypeId, clientId, trackProgress, check }: Intake) {
  const unscreened = lang(
    'No conflict check linked. Open the case without clearance?',
    'Hakuna ukaguzi wa mgongano wa maslahi. Fungua shauri bila ukaguzi?',
  );
  // Declining the question returns before the request, so nothing is created. A linked check skips
  // the question whatever its result, because a blocked one is dealt with by the validate rule.
  if (!check && !(await vxConfirm(unscreened))) return undefined;
  // The flag is sent as false only when the tick was removed and the service has steps. With 4
  // steps and no tick it is false. If the person then picks a service without steps, the box
  // disappears but its value stays false, and the step count turns it into undefined.
  return firm.call('POST /attorneys/matters', {
    body: {
      title: title.trim(),
      ...textsToSend({ serviceTypeId, clientId, conflictCheckId: check?.conflictCheckId ?? '' }),
      trackProgress: !trackProgress && stepCount(serviceTypeId) > 0 ? false : undefined,
    },
  });
}

function intakeForm(): FormOptions<Intake, { matterId: string }> {
  return {
    initial: BLANK,
    // A rule, so that it goes unsaid once another check has a better result.
    validate: ({ check }) => check?.result === 'blocked' && conflictBlockedText(),
    submit: createCase,
    failure: firmFailure(),
  };
}

function showNewCase({ matterId }: { matterId: string }): void {
  toast(lang('Case created', 'Shauri limefunguliwa'));
  openCase(matterId);
}

function IntakeFields({ form: { fields } }: { form: FormState<Intake> }) {
  // Follows the service type now chosen in the form, using the same count as createCase, so the
  // box is on offer exactly when its answer can matter.
  const steps = stepCount(fields.serviceTypeId.value);
  return (
    <>
      <TextField wide field={fields.title} label={lang('Case title', 'Kichwa cha shauri')} required={titleNeeded()} />
      <ClientPicker field={fields.clientId} label={lang('Client', 'Mteja')} />
      <ServiceTypePicker field={fields.serviceTypeId} label={lang('Service type', 'Aina ya huduma')} />
      {steps > 0 && (
        <CheckboxField
          wide
          field={fields.trackProgress}
          label={lang(
            `Track progress with this service's steps (${steps})`,
            `Fuatilia maendeleo kwa hatua za huduma hii (${steps})`,
          )}
        />
      )}
      <IntakeScreening field={fields.check} />
    </>
  );
}

const submitLabel = () => lang('Open case', 'Fungua shauri');

export async function openCaseIntake(): Promise<void> {
  const created = await openFormDialog({
    ...intakeForm(),
    title: lang('New case', 'Shauri jipya'),
    size: 'large',
    submitLabel: submitLabel(),
    body: (form) => <IntakeFields form={form} />,
  });
  // Nothing is announced or opened unless the dialog hands back a created case.
  if (created) showNewCase(created);
}

function IntakeCard({ onCreated }: { onCreated: (created: { matterId: string }) => void }) {
  const form = useForm({ ...intakeForm(), staysOpen: false, onSaved: onCreated });
  return (
    <Card>
      <Form form={form} submitLabel={submitLabel()}>
        <IntakeFields form={form} />
      </Form>
    </Card>
  );
}

export function View() {
  // Serves as the key of the card. A new id makes Preact drop the old card and mount a fresh one
  // with a blank form; with a constant key, the component would live on with the state of the case
  // just created.
  const [lastCaseId, setLastCaseId] = useState('');

  function startAfresh(created: { matterId: string }) {
    setLastCaseId(created.matterId);
    showNewCase(created);
  }

  return (
    <Screen narrow title={lang('New case', 'Shauri jipya')}>
      <IntakeCard key={lastCaseId} onCreated={startAfresh} />
    </Screen>
  );
}
