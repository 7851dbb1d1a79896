/*
 * Shows one report panel at a time under a row of tabs. The chosen tab sits in a module-level
 * signal, so it survives leaving the screen, and a click on a tab writes that signal, which
 * renders the view again.
 */
import { signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { Downloads } from './downloads/downloads.tsx';
import { GeneratedReports } from './generated/generated-reports.tsx';
import { Workspace } from './workspace/workspace.tsx';

/**
 * Labels are functions, so the language is read at each render and not once at load.
 */
const TABS = [
  { value: 'workspace', label: () => lang('Reports & forms', 'Ripoti na fomu'), Panel: Workspace },
  { value: 'downloads', label: () => lang('Downloads', 'Vipakuzi'), Panel: Downloads },
  { value: 'generated', label: () => lang('Analytics', 'Uchambuzi'), Panel: GeneratedReports },
] as const;

const chosen = signal<string>(TABS[0].value);

export function View() {
  // The signal holds a plain string, so a value that matches no tab falls back to the first.
  const { Panel } = TABS.find(({ value }) => value === chosen.value) ?? TABS[0];
  return (
    <Screen title={lang('Reports & Downloads', 'Ripoti na Vipakuzi')}>
      <Tabs
        label={WORDS.reports()}
        options={TABS.map(({ value, label }) => ({ value, label: label() }))}
        value={chosen.value}
        onChange={(value) => (chosen.value = value)}
      />
      <Panel />
    </Screen>
  );
}
