/*
 * Shows the card where a firm ticks the kinds of work it runs, and supplies the generic
 * ScopeEditor with the groups, current state, save request and wording it needs. The table is
 * rebuilt on each render from the settings passed in.
 */
import type { FirmSettings } from '#contract/attorneys/firm.ts';
import { lang } from '#core/language.ts';
import { ScopeEditor, type ScopeTable } from '#features/role-scope/scope-editor.tsx';
import { Card } from '#ui/display/card.tsx';
import { roleView } from '../access.ts';
import { firm, firmSettings } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { LATE } from '../roles/role-tables.ts';
import { scopeUnitOn } from '../roles/role-view.ts';
import { PRACTICE_PHASES, SUPPORTING_OPERATIONS } from './role-words.ts';

const scopeTable = ({ scopeUnitMeta }: FirmSettings): ScopeTable => ({
  groups: [
    { heading: lang('Which practice phases do you run?', 'Mnaendesha hatua zipi za kazi?'), units: PRACTICE_PHASES },
    { heading: lang('Supporting operations', 'Shughuli saidizi'), units: SUPPORTING_OPERATIONS },
  ],
  // peek reads the role view without subscribing to it, so this lookup alone does not cause a new
  // render.
  isOn: (unit) => scopeUnitOn(roleView.peek(), unit),
  // LATE marks the list as saved with the late units on offer; without it, unticking both fieldlog
  // and diy would leave scopeUnitOn treating them as on. New names are spread last, so they
  // replace stored entries while other units keep theirs.
  save: (enabled, names) =>
    firm.call('PATCH /attorneys/settings', {
      body: { enabledScope: [...enabled, LATE], scopeUnitMeta: { ...scopeUnitMeta, ...names } },
    }),
  words: {
    noneOn: lang('Keep at least one phase on.', 'Acha angalau hatua moja.'),
    saved: lang('Practice scope saved.', 'Upeo wa kazi umehifadhiwa.'),
    failure: firmFailure(),
  },
});

export function ScopePanel({ settings, onSaved }: { settings: FirmSettings; onSaved?: () => void }) {
  return (
    <Card
      title={lang('Practice scope', 'Upeo wa kazi')}
      description={lang(
        'Tick only the work this practice runs. The rest are hidden everywhere (sidebar, +New, reports).',
        'Weka alama kwenye kazi ambazo kampuni inafanya tu. Nyingine hufichwa kila mahali (menyu, +Mpya, ripoti).',
      )}
    >
      <ScopeEditor table={scopeTable(settings)} settings={settings} source={firmSettings} onSaved={onSaved} />
    </Card>
  );
}
