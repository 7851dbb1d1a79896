/*
 * Lets the user pick a theme and a density from radio cards. Both fields are bound to shared
 * objects that the top bar's code owns, and there is no save step: picking a card calls choose at
 * once.
 */
import { Moon, Rows2, Rows3, Rows4, Sun } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { density, theme } from '#shell/top-bar/appearance.ts';
import { Card } from '#ui/display/card.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';

/**
 * Keeps no state of its own. The selected card is whatever value holds at render, so a change made
 * elsewhere through the same objects is what this page shows too.
 */
export function View() {
  return (
    <Screen
      narrow
      title={lang('Appearance', 'Mwonekano')}
      description={lang('These choices apply to this device only.', 'Chaguo hizi zinahusu kifaa hiki pekee.')}
    >
      <Card>
        <RadioField
          layout="cards"
          label={lang('Theme', 'Mandhari')}
          value={theme.value}
          onChange={(value) => theme.choose(value)}
          options={[
            { value: 'light', label: lang('Light', 'Meupe'), icon: Sun },
            { value: 'dark', label: lang('Dark', 'Meusi'), icon: Moon },
          ]}
        />
        <RadioField
          layout="cards"
          label={lang('Density', 'Nafasi')}
          value={density.value}
          onChange={(value) => density.choose(value)}
          options={[
            { value: 'compact', label: lang('Compact', 'Finyu'), icon: Rows4 },
            { value: 'cozy', label: lang('Cozy', 'Wastani'), icon: Rows3 },
            { value: 'roomy', label: lang('Roomy', 'Pana'), icon: Rows2 },
          ]}
        />
      </Card>
    </Screen>
  );
}
