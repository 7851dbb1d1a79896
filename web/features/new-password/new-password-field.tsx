/*
 * Draws a required password field with a strength meter as its hint. The meter is worked out
 * afresh from the field's value, so it keeps no state of its own.
 */
import { lang } from '#core/language.ts';
import { classNames } from '#ui/class-names.ts';
import type { Field } from '#ui/form/field.ts';
import { PasswordField } from '#ui/form/text-field.tsx';
import { passwordScore, strengthOf } from './password-strength.ts';
import './new-password-field.css';

function StrengthMeter({ password }: { password: string }) {
  // The score lights that many of the four segments, all in the colour class of the level. A score
  // of 2 gives segments 1 and 2 the class 'medium' and leaves 3 and 4 plain. An empty password
  // shows no label.
  const score = passwordScore(password);
  const { level, label } = strengthOf(score);
  return (
    <div class="strength-meter">
      {[1, 2, 3, 4].map((segment) => (
        <span id={`seg${segment}`} class={classNames('strength-seg', segment <= score && level)} />
      ))}
      <span id="strengthLabel" aria-live="polite">
        {password && label}
      </span>
    </div>
  );
}

export function NewPasswordField({ field, label }: { field: Field<string>; label: string }) {
  return (
    <PasswordField
      id="password"
      field={field}
      label={label}
      required
      placeholder={lang('At least 8 characters', 'Angalau herufi 8')}
      toggleLabels={{ show: lang('Show password', 'Onyesha nenosiri'), hide: lang('Hide password', 'Ficha nenosiri') }}
      hint={<StrengthMeter password={field.value} />}
    />
  );
}
