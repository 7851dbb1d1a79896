import { ChevronDown, ChevronUp } from 'lucide-preact';
import type { FirmSettings } from '#contract/attorneys/firm.ts';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/button.tsx';
import { Card } from '#ui/card.tsx';
import type { Field } from '#ui/form/field.ts';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Row, Stack } from '#ui/layout.tsx';
import { toast } from '#ui/toast.tsx';
import { roleView } from '../access.ts';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { Fold } from '../fold.tsx';
import { LATE, SCOPE_UNITS } from '../roles/role-tables.ts';
import { scopeUnitOn } from '../roles/role-view.ts';
import { FIRST_SUPPORTING, unitDescriptions, unitLabels } from './role-words.ts';

interface Unit {
  id: string;
  isOn: boolean;
  labelEn: string;
  labelSw: string;
}

function unitsOf(ids: string[], { scopeUnitMeta = {} }: FirmSettings): Unit[] {
  const place = (id: string) => scopeUnitMeta[id]?.sortOrder ?? Number.MAX_SAFE_INTEGER;
  return ids
    .toSorted((first, second) => place(first) - place(second))
    .map((id) => ({ id, isOn: scopeUnitOn(roleView.peek(), id), ...unitLabels(id, scopeUnitMeta[id]) }));
}

function saveScope(units: Unit[], settings: FirmSettings) {
  const ticked = units.filter(({ isOn }) => isOn).map(({ id }) => id);
  if (ticked.length === 0) return lang('Keep at least one phase on.', 'Acha angalau hatua moja.');
  const meta = Object.fromEntries(
    units.map((unit, sortOrder) => [unit.id, { ...unitLabels(unit.id, unit), sortOrder }]),
  );
  return firm.call('PATCH /attorneys/settings', {
    body: { enabledScope: [...ticked, LATE], scopeUnitMeta: { ...settings.scopeUnitMeta, ...meta } },
  });
}

function ScopeRow({ field, unit, index }: { field: Field<Unit[]>; unit: Unit; index: number }) {
  const units = field.value;
  const change = (changes: Partial<Unit>) => (field.value = units.with(index, { ...unit, ...changes }));
  const move = (to: number) => void (field.value = units.toSpliced(index, 1).toSpliced(to, 0, unit));
  const { labelEn, labelSw } = unitLabels(unit.id, unit);
  return (
    <Stack gap="tight">
      <Row justify="between" wrap={false}>
        <CheckboxField
          label={lang(labelEn, labelSw)}
          hint={unitDescriptions.label(unit.id)}
          value={unit.isOn}
          onChange={(isOn) => change({ isOn })}
        />
        <Row gap="none" wrap={false}>
          <IconButton
            icon={ChevronUp}
            label={lang('Move up', 'Panda juu')}
            disabled={index === 0}
            onClick={() => move(index - 1)}
          />
          <IconButton
            icon={ChevronDown}
            label={lang('Move down', 'Shuka chini')}
            disabled={index === units.length - 1}
            onClick={() => move(index + 1)}
          />
        </Row>
      </Row>
      <Fold plain title={lang('Customize labels', 'Badilisha majina')}>
        <FormGrid>
          <TextField
            label={lang('English label', 'Jina la Kiingereza')}
            value={unit.labelEn}
            onChange={(text) => change({ labelEn: text })}
          />
          <TextField
            label={lang('Swahili label', 'Jina la Kiswahili')}
            value={unit.labelSw}
            onChange={(text) => change({ labelSw: text })}
          />
        </FormGrid>
      </Fold>
    </Stack>
  );
}

function ScopeFold({ title, field }: { title: string; field: Field<Unit[]> }) {
  const units = field.value;
  return (
    <Fold title={title} meta={`${units.filter(({ isOn }) => isOn).length}/${units.length} ${lang('on', 'zimewashwa')}`}>
      {units.map((unit, index) => (
        <ScopeRow key={unit.id} field={field} unit={unit} index={index} />
      ))}
    </Fold>
  );
}

export function ScopePanel({ settings, onSaved }: { settings: FirmSettings; onSaved?: () => void }) {
  const form = useForm({
    initial: {
      phases: unitsOf(SCOPE_UNITS.slice(0, FIRST_SUPPORTING), settings),
      supporting: unitsOf(SCOPE_UNITS.slice(FIRST_SUPPORTING), settings),
    },
    submit: ({ phases, supporting }) => saveScope([...phases, ...supporting], settings),
    onSaved() {
      onSaved?.();
      toast(lang('Practice scope saved.', 'Upeo wa kazi umehifadhiwa.'));
    },
    failure: firmFailure(),
  });
  const footer = (
    <Row justify="end">
      <SubmitButton of={form}>{lang('Save scope', 'Hifadhi upeo')}</SubmitButton>
    </Row>
  );
  return (
    <Card
      title={lang('Practice scope', 'Upeo wa kazi')}
      description={lang(
        'Tick only the work this practice runs. The rest are hidden everywhere (sidebar, +New, reports).',
        'Weka alama kwenye kazi ambazo kampuni inafanya tu. Nyingine hufichwa kila mahali (menyu, +Mpya, ripoti).',
      )}
    >
      <Form form={form} columns={1} footer={footer}>
        <ScopeFold
          title={lang('Which practice phases do you run?', 'Mnaendesha hatua zipi za kazi?')}
          field={form.fields.phases}
        />
        <ScopeFold title={lang('Supporting operations', 'Shughuli saidizi')} field={form.fields.supporting} />
      </Form>
    </Card>
  );
}
