/*
 * Supplies four settings screens, keyed g0 to g3. The first three return groups of fields for
 * service warnings, driving hours and document reminders, while the last returns a device-key
 * panel as extra content. Each entry is a function, so its labels go through lang when the screen
 * is built rather than when the module loads. The key panel works apart from those fields: it
 * sends its own request to the server and holds the answer in its own state.
 */
import { useState } from 'preact/hooks';
import { EXPIRY_WARNING_DAYS, SERVICE_WARNING_KM } from '#contract/fleet/fleet-rules.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Card } from '#ui/display/card.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { number, text, yesNo } from '../forms/fields.tsx';
import { fleetData, may } from '../register/records.ts';
import type { SettingsScreens } from '../settings/settings-spec.ts';

function DeviceKey() {
  // Filled only from the answer to a renewal, so the read-only field stays hidden until one
  // succeeds. The state goes when the panel unmounts, and nothing here fetches a key made earlier,
  // which is why the hint tells the user to copy it at once.
  const [key, setKey] = useState('');
  const renew = () =>
    runRequest({
      confirm: lang(
        'Make a new device key? Trackers that use the present one stop reporting.',
        'Unda ufunguo mpya? Vifaa vinavyotumia wa sasa vitaacha kutuma.',
      ),
      request: () => fleetData.call('POST /tarvolt360/telematics/key'),
      success({ deviceKey }) {
        // Store the key before returning the message: this answer is the panel's only source for
        // it.
        setKey(deviceKey);
        return lang('Device key ready.', 'Ufunguo wa vifaa uko tayari.');
      },
    });
  return (
    <Card
      title={lang('Device key', 'Ufunguo wa vifaa')}
      description={lang(
        'GPS trackers and OBD-II dongles send it as a bearer token. It opens their two feeds and nothing else.',
        'Vifaa vya GPS na OBD-II huutuma kama tokeni. Hufungua njia zao mbili tu.',
      )}
    >
      {key && (
        <TextField
          readOnly
          label={lang('Device key', 'Ufunguo wa vifaa')}
          value={key}
          hint={lang('Copy it now: it is not shown again.', 'Unakili sasa: hautaonyeshwa tena.')}
        />
      )}
      <Row>
        <Button disabled={!may('access.manage')} onClick={renew}>
          {lang('New device key', 'Ufunguo mpya wa vifaa')}
        </Button>
      </Row>
    </Card>
  );
}

/**
 * Shared options for a count of days, so that such fields have the same limit: inDays(7) gives an
 * initial 7, whole numbers and a maximum of 365.
 */
const inDays = (initial: number) => ({ initial, whole: true, max: 365 });

export const screens: SettingsScreens = {
  g0: () => ({
    groups: [
      {
        name: lang('Maintenance', 'Matengenezo'),
        fields: [
          number(
            'maintenanceReminderDays',
            lang('Days of warning before a service', 'Siku za tahadhari kabla ya huduma'),
            inDays(7),
          ),
          number(
            'maintenanceReminderKm',
            lang('Kilometres of warning before a service', 'Kilomita za tahadhari kabla ya huduma'),
            { initial: SERVICE_WARNING_KM, whole: true, suffix: 'km' },
          ),
          yesNo('maintenanceRemindersEnabled', lang('Remind when a service falls due', 'Kumbusha huduma inapofika'), {
            initial: true,
            wide: true,
          }),
        ],
      },
    ],
  }),
  // Unlike the day and kilometre fields, this one does not ask for whole numbers. The maximum is
  // 24 because the figure is hours within one day.
  g1: () => ({
    groups: [
      {
        name: lang('Driver performance', 'Utendaji wa madereva'),
        fields: [
          number(
            'maxDrivingHoursPerDay',
            lang('Most driving hours in a day', 'Saa nyingi zaidi za kuendesha kwa siku'),
            { initial: 9, max: 24, suffix: 'h' },
          ),
        ],
      },
    ],
  }),
  g2: () => ({
    groups: [
      {
        name: lang('Documents & reminders', 'Hati na vikumbusho'),
        fields: [
          number(
            'documentReminderDays',
            lang('Days of warning before a document expires', 'Siku za tahadhari kabla hati kuisha'),
            inDays(EXPIRY_WARNING_DAYS),
          ),
          text('reminderEmail', lang('Also e-mail reminders to', 'Tuma vikumbusho pia kwa barua pepe'), {
            type: 'email',
          }),
          yesNo(
            'documentRemindersEnabled',
            lang('Remind when a document is expiring', 'Kumbusha hati inapokaribia kuisha'),
            { initial: true, wide: true },
          ),
        ],
      },
    ],
  }),
  // Has no groups: the key is made by a request of its own, not typed in as a setting.
  g3: () => ({ extra: <DeviceKey /> }),
};
