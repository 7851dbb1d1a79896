/*
 * Holds two settings panels, one for the credit bureau and tax numbers and one for sign-in rules.
 * In both, the first function given to useSettingsForm reads stored settings and fills in
 * defaults, and the second turns the form's values into the patch to save. Each panel carries a
 * notice telling the user that its choices are kept but not acted on.
 */
import { lang } from '#core/language.ts';
import { settingText } from '#core/tenant-settings.ts';
import { Card } from '#ui/display/card.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { Form } from '#ui/form/form.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { type PanelProps, storedNumbers, useSettingsForm } from './settings-form.ts';

/**
 * Shown as the placeholder of an empty length field, and stored when that field is left empty.
 */
const USUAL_PASSWORD_LENGTH = 8;

/**
 * The keys are the values stored in mfCrbProvider. 'none' is also what the form starts with when
 * nothing is stored, so the select always has an option to show in that case.
 */
const bureaus = vocabulary({
  none: ['None', 'Hakuna'],
  creditinfo: ['Creditinfo Tanzania', 'Creditinfo Tanzania'],
  dun_bradstreet: ['Dun & Bradstreet Tanzania', 'Dun & Bradstreet Tanzania'],
});

/**
 * Shared by the bureau check and the allowed addresses. Both panels fall back to 'disabled' by
 * that exact text, so renaming the key means changing them as well.
 */
const onOrOff = vocabulary({ disabled: ['Off', 'Imezimwa'], enabled: ['On', 'Imewashwa'] });

/**
 * 'optional' is the value SecurityPanel starts with when no rule is stored.
 */
const twoFactorRules = vocabulary({
  optional: ['Optional', 'Si lazima'],
  admins: ['Required for administrators', 'Lazima kwa wasimamizi'],
  all: ['Required for everyone', 'Lazima kwa wote'],
});

/**
 * The stored API key is not read into the form. newKey starts empty and exists only here; it is
 * taken out of the values and sent as mfCrbApiKey if something was typed.
 */
export function IntegrationsPanel({ settings }: PanelProps) {
  // The patch trims the two tax numbers and passes the bureau choices on unchanged. A typed ' k1 '
  // adds mfCrbApiKey: 'k1'. Blanks alone trim to an empty string, and spreading that adds no
  // property, so the patch does not mention the key and cannot overwrite it with nothing.
  const form = useSettingsForm(
    settings,
    (stored) => ({
      mfCrbProvider: settingText(stored, 'mfCrbProvider') || 'none',
      mfCrbAutoCheck: settingText(stored, 'mfCrbAutoCheck') || 'disabled',
      mfTraTin: settingText(stored, 'mfTraTin'),
      mfTraVrn: settingText(stored, 'mfTraVrn'),
      newKey: '',
    }),
    ({ newKey, mfTraTin, mfTraVrn, ...choices }) => ({
      ...choices,
      mfTraTin: mfTraTin.trim(),
      mfTraVrn: mfTraVrn.trim(),
      ...(newKey.trim() && { mfCrbApiKey: newKey.trim() }),
    }),
    lang('Integration settings saved!', 'Miunganisho imehifadhiwa!'),
  );
  const { fields } = form;
  return (
    <Card>
      <Form form={form} columns={1}>
        <FieldSet legend={lang('Credit bureau', 'Taasisi ya taarifa za mikopo')}>
          <Notice title={lang('Not configured', 'Haijasanidiwa')}>
            {lang(
              'These choices are kept, but no check is sent to a bureau.',
              'Chaguo hizi zinahifadhiwa, lakini hakuna ukaguzi unaotumwa kwa taasisi.',
            )}
          </Notice>
          <SelectField<string>
            label={lang('Bureau', 'Taasisi')}
            options={bureaus.options()}
            field={fields.mfCrbProvider}
          />
          <SelectField<string>
            label={lang('Check each application', 'Kagua kila ombi')}
            options={onOrOff.options()}
            field={fields.mfCrbAutoCheck}
          />
          <PasswordField
            label={lang('API key', 'Ufunguo wa API')}
            hint={lang(
              'Never shown again. Leave it empty to keep the stored key.',
              'Hauonyeshwi tena. Acha wazi kubaki na uliohifadhiwa.',
            )}
            wide
            field={fields.newKey}
          />
        </FieldSet>
        <FieldSet legend={lang('Tax identity (TRA)', 'Utambulisho wa kodi (TRA)')}>
          <TextField label="TIN" field={fields.mfTraTin} />
          <TextField label="VRN" field={fields.mfTraVrn} />
        </FieldSet>
      </Form>
    </Card>
  );
}

/**
 * This list decides which settings are read as numbers, which get a default on saving and which
 * keys count accepts. A number added here still needs its own call to count to appear in the form.
 */
const SECURITY_NUMBERS = [
  'mfSecurityPasswordExpiryDays',
  'mfSecuritySessionTimeoutMinutes',
  'mfSecurityMaxLoginAttempts',
  'mfSecurityMinPasswordLength',
] as const;

/**
 * The same function fills the placeholder and the saved value, so what an empty field shows is
 * what will be stored.
 */
const defaultOf = (key: string) => (key === 'mfSecurityMinPasswordLength' ? USUAL_PASSWORD_LENGTH : 0);

export function SecurityPanel({ settings }: PanelProps) {
  // The numbers are spread after the values so that defaults replace the empty ones. Only null or
  // undefined is replaced: an empty password length is saved as 8 and an empty expiry as 0, while
  // a 0 typed as the length stays 0.
  const form = useSettingsForm(
    settings,
    (stored) => ({
      ...storedNumbers(stored, SECURITY_NUMBERS),
      mfSecurity2fa: settingText(stored, 'mfSecurity2fa') || 'optional',
      mfSecurityIpWhitelisting: settingText(stored, 'mfSecurityIpWhitelisting') || 'disabled',
    }),
    (values) => ({
      ...values,
      ...Object.fromEntries(SECURITY_NUMBERS.map((key) => [key, values[key] ?? defaultOf(key)])),
    }),
    lang('Security settings saved!', 'Mipangilio ya usalama imehifadhiwa!'),
  );
  const { fields } = form;
  // Builds one number field for a key in the list. The field may be emptied, which is how the user
  // goes back to the default in its placeholder; otherwise it takes whole numbers from 0.
  const count = (key: (typeof SECURITY_NUMBERS)[number], label: string) => (
    <NumberField label={label} nullable whole min={0} placeholder={String(defaultOf(key))} field={fields[key]} />
  );
  return (
    <Card>
      <Form form={form}>
        <Notice tone="warning" title={lang('Not enforced', 'Hazitekelezwi')}>
          {lang(
            "These rules are kept as the institution's policy. Signing in does not apply them.",
            'Kanuni hizi zinahifadhiwa kama sera ya taasisi. Hazitumiki wakati wa kuingia.',
          )}
        </Notice>
        <SelectField<string>
          label={lang('Two-factor sign-in', 'Kuingia kwa hatua mbili')}
          options={twoFactorRules.options()}
          field={fields.mfSecurity2fa}
        />
        <SelectField<string>
          label={lang('Allowed addresses only', 'Anwani zilizoruhusiwa pekee')}
          options={onOrOff.options()}
          field={fields.mfSecurityIpWhitelisting}
        />
        {count('mfSecurityMinPasswordLength', lang('Shortest password', 'Urefu wa chini wa nenosiri'))}
        {count(
          'mfSecurityPasswordExpiryDays',
          lang('Password expires after (days)', 'Nenosiri huisha baada ya (siku)'),
        )}
        {count(
          'mfSecuritySessionTimeoutMinutes',
          lang('Session ends after (minutes)', 'Kipindi huisha baada ya (dakika)'),
        )}
        {count('mfSecurityMaxLoginAttempts', lang('Sign-in attempts allowed', 'Majaribio ya kuingia yanayoruhusiwa'))}
      </Form>
    </Card>
  );
}
