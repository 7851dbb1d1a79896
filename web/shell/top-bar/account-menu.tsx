/*
 * Draws the account menu and the panel of appearance settings out of shared pieces. Each setting
 * is an object with its current value and a choose function, so a control reads the one and calls
 * the other and keeps no state of its own. Language and theme appear in both panels; density and
 * width are offered in the tweaks panel only.
 */
import { Building2, Check } from 'lucide-preact';
import { applyLang, lang, language } from '#core/language.ts';
import { actor, memberName } from '#core/session/session-store.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { Segmented, type TabOption } from '#ui/screen/tabs.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { AccountRows } from './account-rows.tsx';
import { accent, density, theme, viewport } from './appearance.ts';
import './account-menu.css';

interface ChoiceProps<Value> {
  label: string;
  of: { value: Value; choose: (value: Value) => unknown };
  /**
   * NoInfer makes the setting alone fix the type of Value. An option that the setting does not
   * accept is then a type error, where it would otherwise widen the type to fit.
   */
  options: TabOption<NoInfer<Value>>[];
}

function Choice<Value extends string>({ label, of, options }: ChoiceProps<Value>) {
  return (
    <div class="tweak">
      <span class="muted">{label}</span>
      <Segmented label={label} options={options} value={of.value} onChange={of.choose} />
    </div>
  );
}

function AccentChoice() {
  const label = lang('Accent', 'Rangi');
  // The keys are the hues from accent.values, and the empty string stands for the company's own
  // colour. The order here does not matter, as the buttons follow accent.values. The names are
  // built inside the function so that a render after a change of language picks up the new words.
  const names = {
    '': lang('Company colour', 'Rangi ya kampuni'),
    260: lang('Blue', 'Buluu'),
    195: lang('Teal', 'Feruzi'),
    150: lang('Green', 'Kijani'),
    50: lang('Orange', 'Machungwa'),
    15: lang('Red', 'Nyekundu'),
    310: lang('Purple', 'Zambarau'),
  };
  // Hue 260 sets --hue on its button and is named 'Blue'. The empty hue sets no style, so the
  // button keeps the colour it inherits, and it shows the building icon whether chosen or not. The
  // other swatches show a tick when chosen, and aria-pressed tells the state of both kinds.
  return (
    <div class="tweak">
      <span class="muted">{label}</span>
      <div class="accent-swatches" role="group" aria-label={label}>
        {accent.values.map((hue) => (
          <button
            type="button"
            style={hue ? { '--hue': hue } : undefined}
            title={names[hue]}
            aria-label={names[hue]}
            aria-pressed={accent.value === hue}
            onClick={() => accent.choose(hue)}
          >
            {hue === '' && <Building2 size={13} aria-hidden="true" />}
            {hue !== '' && accent.value === hue && <Check size={13} aria-hidden="true" />}
          </button>
        ))}
      </div>
    </div>
  );
}

/**
 * Theme is passed whole because it already has a value and a choose function. Language keeps these
 * apart, so they are paired up here to fit the same control.
 */
function LanguageAndTheme() {
  return (
    <>
      <Choice
        label={lang('Language', 'Lugha')}
        of={{ value: language.value, choose: applyLang }}
        options={[
          { value: 'en', label: 'English' },
          { value: 'sw', label: 'Kiswahili' },
        ]}
      />
      <Choice
        label={lang('Theme', 'Mandhari')}
        of={theme}
        options={[
          { value: 'light', label: lang('Light', 'Meupe') },
          { value: 'dark', label: lang('Dark', 'Meusi') },
        ]}
      />
    </>
  );
}

export function TweaksPanel() {
  return (
    <div class="topbar-panel-part">
      <LanguageAndTheme />
      <Choice
        label={lang('Density', 'Nafasi')}
        of={density}
        options={[
          { value: 'compact', label: lang('Compact', 'Finyu') },
          { value: 'cozy', label: lang('Cozy', 'Wastani') },
          { value: 'roomy', label: lang('Roomy', 'Pana') },
        ]}
      />
      <Choice
        label={lang('Width', 'Upana')}
        of={viewport}
        options={[
          { value: 'narrow', label: lang('Narrow', 'Mdogo') },
          { value: 'auto', label: lang('Auto', 'Kawaida') },
          { value: 'full', label: lang('Full', 'Kamili') },
        ]}
      />
      <AccentChoice />
    </div>
  );
}

/**
 * On the phone layout the accent swatches join this menu; on wider layouts they are left to the
 * tweaks panel. The email is read with a guard because there may be no actor, and its line is then
 * empty.
 */
export function AccountMenu() {
  return (
    <>
      <div class="topbar-panel-part">
        <div class="nav-item">
          <Avatar name={memberName()} />
          <span class="nav-label truncate">
            <strong>{memberName()}</strong>
            <small class="truncate">{actor.value?.email}</small>
          </span>
        </div>
      </div>
      <div class="topbar-panel-part">
        <LanguageAndTheme />
        {isPhoneLayout.value && <AccentChoice />}
      </div>
      <AccountRows />
    </>
  );
}
