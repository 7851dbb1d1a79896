/*
 * Edits the prefix, the validity and the terms of quotations. SettingsForm loads them with
 * readQuotationDefaults and saves them with writeQuotationDefaults, which also supplies the
 * fallbacks for blank fields. The validity is the one field checked before a save.
 */
import { lang } from '#core/language.ts';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { SettingsForm } from '../frame/settings-form.tsx';
import { isBlankOrPositive, readQuotationDefaults, writeQuotationDefaults } from './document-defaults.ts';

/**
 * The check on the days matters because the writer would not complain: it would turn "0" into 30
 * without a word and save "-3" as -3. A blank field passes and is saved as 30, the figure that the
 * placeholder shows, so change the placeholder along with the default. A blank prefix likewise is
 * saved as the QUO- of its placeholder.
 */
export function View() {
  return (
    <Screen
      narrow
      title={lang('Quotations', 'Nukuu')}
      description={lang(
        'Numbering, validity and the terms printed on quotations.',
        'Namba, muda wa uhalali na masharti yanayochapishwa kwenye nukuu.',
      )}
    >
      <SettingsForm
        read={readQuotationDefaults}
        write={writeQuotationDefaults}
        validate={({ validityDays }) => ({
          validityDays:
            !isBlankOrPositive(validityDays) &&
            lang('Default validity period must be at least 1 day.', 'Muda wa uhalali uwe angalau siku 1.'),
        })}
        success={lang('Quote settings saved.', 'Mipangilio ya nukuu imehifadhiwa.')}
        failure={{
          fallback: lang('Failed to save quote settings.', 'Imeshindwa kuhifadhi mipangilio ya nukuu.'),
          unreachable: lang(
            'Network error saving quote settings.',
            'Hitilafu ya mtandao katika kuhifadhi mipangilio ya nukuu.',
          ),
        }}
      >
        {({ fields }) => (
          <>
            <TextField id="quo-prefix" field={fields.prefix} label={lang('Prefix', 'Kiambishi')} placeholder="QUO-" />
            <TextField
              id="quo-validity-days"
              inputMode="numeric"
              field={fields.validityDays}
              label={lang('Valid for (days)', 'Ni halali kwa (siku)')}
              placeholder="30"
            />
            <TextAreaField
              id="quo-terms"
              rows={6}
              field={fields.terms}
              label={lang('Terms and conditions', 'Vigezo na masharti')}
            />
          </>
        )}
      </SettingsForm>
    </Screen>
  );
}
