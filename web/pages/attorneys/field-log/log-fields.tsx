/*
 * Draws the field groups of a work log: whose work it is, what was done, and where. The groups
 * take the caller's form and write straight into its field signals, so they keep no copy of the
 * values and react to one another through that form. The answer about whose work it is steers the
 * rest: it shows or hides the client and case pickers and the portal checkbox, and it filters the
 * tasks on offer. The portal and follow-up labels and the details toggle are exported for the
 * proceeding report, which uses the same words.
 */
import { type Signal, useSignal } from '@preact/signals';
import { ChevronDown, ChevronUp, MapPin } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { Row } from '#ui/screen/layout.tsx';
import { matters } from '../firm-data.ts';
import { shownName } from '../labels/human-label.ts';
import { activityKinds } from '../labels/terms.ts';
import { InstitutionPicker } from '../pickers/court-pickers.tsx';
import { ClientPicker, MatterPicker } from '../pickers/record-pickers.tsx';
import { linkOf, myTasks, taskLinks } from '../tasks/task-data.ts';
import { keptTogether } from './draft-rules.ts';
import type { LogValues } from './log-form.ts';

type Props = { form: FormState<LogValues> };

/**
 * A `maximumAge` of 0 refuses a cached position, so each tap asks the device for a fresh one.
 * After 12 seconds without a fix the browser calls the error callback, which puts the fallback
 * text in place of the waiting note.
 */
const GPS = { enableHighAccuracy: true, timeout: 12_000, maximumAge: 0 };

/**
 * Each entry is a function, so `lang` runs when a label is drawn and not once when the module
 * loads. A plain string here would stay in the language that was set at load.
 */
export const LOG_WORDS = {
  actionsTaken: () => lang('Actions taken', 'Hatua zilizochukuliwa'),
  nextSteps: () => lang('Next steps', 'Hatua zinazofuata'),
  publish: () => lang('Publish to client portal', 'Chapisha kwenye portal ya mteja'),
};

/**
 * The caller owns the signal, so the panel it opens can live outside this component. A click flips
 * the value, and the icon, the text and `aria-expanded` are all read from that same value, so they
 * cannot disagree.
 */
export function DetailsToggle({ isOpen }: { isOpen: Signal<boolean> }) {
  return (
    <Row>
      <Button
        variant="ghost"
        icon={isOpen.value ? ChevronUp : ChevronDown}
        aria-expanded={isOpen.value}
        onClick={() => void (isOpen.value = !isOpen.value)}
      >
        {isOpen.value
          ? lang('Hide details form', 'Ficha fomu ya maelezo')
          : lang('Fill details manually', 'Jaza maelezo mwenyewe')}
      </Button>
    </Row>
  );
}

/**
 * The two pickers keep client and case in step from both sides. A new client goes through
 * `keptTogether` with the current values and the loaded matters, and its result is set as one
 * change. A chosen case sets its client too, unless the case carries none, in which case the
 * client already picked stays. Switching to firm work hides the pickers but clears neither id
 * here; `saveLog` leaves both out by looking at `workFor`.
 */
export function WhoseWork({ form }: Props) {
  const { fields, set } = form;
  return (
    <FormGrid>
      <RadioField
        wide
        layout="row"
        field={fields.workFor}
        label={lang('Whose work is this?', 'Kazi hii ni ya nani?')}
        options={[
          { value: 'client', label: lang('A client’s', 'Ya mteja') },
          { value: 'firm', label: lang('The firm’s own', 'Ya kampuni') },
        ]}
      />
      {fields.workFor.value === 'client' && (
        <>
          <ClientPicker
            field={fields.clientId}
            label={lang('Client', 'Mteja')}
            onChange={(clientId) => set(keptTogether({ clientId }, form.values, matters.data))}
          />
          <MatterPicker
            field={fields.matterId}
            label={lang('Case', 'Shauri')}
            clientId={fields.clientId.value}
            onSelect={({ clientId }) => clientId && set({ clientId })}
          />
        </>
      )}
    </FormGrid>
  );
}

/** Another client's task would be logged, and published, as theirs. */
export function isOthersTask(taskId: string, { workFor, clientId }: Pick<LogValues, 'workFor' | 'clientId'>): boolean {
  // An empty `taskId` skips the lookup, and a task without a link or without a client has no
  // owner. All of these end as false below, so such a task can be offered for any work.
  const owner = taskId && linkOf({ taskId })?.clientId;
  // With an owner of 'c1', firm work gives true and so does client 'c2', while client 'c1' gives
  // false. An empty `clientId` also gives false: until a client is chosen, nothing contradicts the
  // owner, so the task stays on offer.
  return Boolean(owner) && (workFor === 'firm' || (clientId !== '' && clientId !== owner));
}

/**
 * Reads the whole set of form values, so the choices are worked out again when the client or the
 * kind of work changes. The filter shapes the list alone and does not touch a `taskId` that is
 * already set.
 */
function TaskField({ form: { fields, values } }: Props) {
  const tasks = myTasks.data ?? [];
  // Until the links are here, nobody knows whose task it is.
  const offered = taskLinks.data ? tasks.filter(({ taskId }) => !isOthersTask(taskId, values)) : [];
  // This also covers the time before the tasks or their links have loaded, so the field appears
  // once there is something to choose. The empty option further down is what lets a chosen task be
  // taken back.
  if (offered.length === 0) return null;
  return (
    <SelectField
      wide
      field={fields.taskId}
      label={lang('Task (optional)', 'Kazi (si lazima)')}
      options={[
        { value: '', label: '—' },
        ...offered.map(({ taskId, title }) => ({ value: taskId, label: shownName(title) })),
      ]}
    />
  );
}

/**
 * Promises an invoice line when the work is a client's, a case is chosen and the minutes are above
 * zero. Minutes are still text here: '30' passes, while '' becomes 0 and 'abc' becomes NaN, and
 * neither is above zero, so both get the second hint.
 */
const billingHint = ({ workFor, matterId, minutes }: LogValues) =>
  workFor === 'client' && matterId && Number(minutes) > 0
    ? lang('These minutes will be on the case’s next invoice.', 'Dakika hizi zitawekwa kwenye ankara ijayo ya shauri.')
    : lang(
        'Choose a case and enter the minutes, or nothing is invoiced.',
        'Chagua shauri na uweke dakika, la sivyo hakuna kitakachowekwa kwenye ankara.',
      );

/**
 * The billing hint is drawn while the billable box is ticked, and it follows the case and minutes
 * as they change. The portal checkbox is drawn for client work alone; a tick made before switching
 * to firm work stays in the form, and `saveLog` turns it into false.
 */
export function LogDetails({ form }: Props) {
  const { fields } = form;
  return (
    <FormGrid>
      <TextField
        wide
        required={lang('Say what was done.', 'Eleza kilichofanyika.')}
        field={fields.purpose}
        label={lang('What was done', 'Kilichofanyika')}
      />
      <SelectField field={fields.kind} label={lang('Kind', 'Aina')} options={activityKinds.options()} />
      <TextField field={fields.minutes} label={lang('Minutes', 'Dakika')} inputMode="numeric" />
      <TextAreaField wide rows={2} field={fields.findings} label={lang('Findings', 'Yaliyobainika')} />
      <TextAreaField rows={2} field={fields.actionsTaken} label={LOG_WORDS.actionsTaken()} />
      <TextAreaField rows={2} field={fields.nextSteps} label={LOG_WORDS.nextSteps()} />
      <TextField field={fields.location} label={lang('Location', 'Mahali')} />
      <InstitutionPicker field={fields.institution} label={lang('Institution', 'Taasisi')} />
      <TaskField form={form} />
      <CheckboxField
        field={fields.billable}
        label={lang('Billable', 'Inatozwa')}
        hint={fields.billable.value && billingHint(form.values)}
      />
      {fields.workFor.value === 'client' && (
        <CheckboxField field={fields.publishToClient} label={LOG_WORDS.publish()} />
      )}
    </FormGrid>
  );
}

/**
 * Five decimals are roughly a metre on the ground. `toFixed` also pads, so -6.7923567 and 39.2
 * read "-6.79236, 39.20000".
 */
export const positionText = ({ lat, lng }: { lat: number; lng: number }) => `${lat.toFixed(5)}, ${lng.toFixed(5)}`;

export function Position({ form: { fields } }: Props) {
  // Holds the progress or failure text of the last attempt. While it is not empty it takes the
  // place of the captured coordinates in the status line.
  const note = useSignal('');
  const geo = fields.geo.value;

  function captureGps() {
    // Without this check the call below would throw in a browser that has no geolocation.
    if (!navigator.geolocation) {
      note.value = lang('GPS is not available on this device.', 'GPS haipatikani kwenye kifaa hiki.');
      return;
    }
    note.value = lang('Getting location…', 'Inatafuta mahali…');
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => {
        // The position goes into the form, from where it is saved with the log. Clearing the note
        // afterwards lets the status line fall through to the coordinates. The failure callback
        // leaves `geo` as it was, so the log can be saved without one.
        fields.geo.value = { lat: coords.latitude, lng: coords.longitude };
        note.value = '';
      },
      () =>
        (note.value = lang(
          'Could not capture GPS. You can still save the visit.',
          'GPS haikupatikana. Bado unaweza kuhifadhi ziara.',
        )),
      GPS,
    );
  }

  return (
    <Row>
      <Button icon={MapPin} onClick={captureGps}>
        {lang('Capture GPS', 'Chukua GPS')}
      </Button>
      <span id="attFmdGeo" role="status" class="muted">
        {note.value || (geo && `${lang('GPS captured', 'GPS imechukuliwa')}: ${positionText(geo)}`)}
      </span>
    </Row>
  );
}
