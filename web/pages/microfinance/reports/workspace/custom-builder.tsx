/*
 * Lets a person put together a table report from a source, its columns, a grouping, a sort order
 * and a row limit. The form writes to one module-level config signal. Running it collects a tidied
 * copy, wraps that in a descriptor and hands it to runDescriptor, so a custom report takes the
 * same path as a registered one. Presets store the same tidied copy, and loading one writes it
 * back to the signal.
 */
import { signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { tenantJson } from '#core/storage/tenant-storage.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { fieldsOf } from '#ui/form/field.ts';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import type { OutputAction } from '../preview.tsx';
import { runDescriptor } from '../run-report.ts';
import { buildCustomReport, type CustomConfig, SOURCE_COLUMNS, USUAL_LIMIT } from './custom-report.ts';
import { Presets } from './presets.tsx';

const sources = vocabulary<CustomConfig['src']>({
  loans: ['Loans', 'Mikopo'],
  payments: ['Payments', 'Malipo'],
  clients: ['Clients', 'Wateja'],
  applications: ['Applications', 'Maombi'],
});

/**
 * A new source ticks all of its columns and clears group and sort, which could otherwise name a
 * column that the source lacks. The array is the one in SOURCE_COLUMNS itself, so it must not be
 * changed in place.
 */
const startFrom = (src: CustomConfig['src']) => ({ src, cols: SOURCE_COLUMNS[src], group: '', sort: '' });
/**
 * Also the base under a loaded preset, filling in whatever fields the preset lacks.
 */
const BLANK: CustomConfig = { ...startFrom('loans'), name: '', sortDir: 'asc', limit: USUAL_LIMIT };

const customPresets = tenantJson<CustomConfig[]>('vexla-mf-custom-reports:');
const config = signal(BLANK);
const presetName = signal('');
const fields = fieldsOf(config);

function collect(name: string): CustomConfig {
  const { src, cols, limit } = config.value;
  // Columns follow the order of the source and not the order of ticking: status ticked before
  // loanNumber still comes after it. Names that the source does not have drop out.
  const inOrder = SOURCE_COLUMNS[src].filter((column) => cols.includes(column));
  // The limit becomes a whole number above zero: 12.7 gives 12, while 0, -5 and NaN give
  // USUAL_LIMIT.
  return { ...config.value, name, cols: inOrder, limit: Math.max(0, Math.trunc(limit)) || USUAL_LIMIT };
}

function run(action: OutputAction) {
  // The preset name doubles as the title of the report; when it is blank, a general title is used.
  const chosen = collect(presetName.value.trim());
  if (chosen.cols.length === 0) return toast(lang('Tick at least one column.', 'Chagua angalau safu moja.'), 'error');
  const source = sources.label(chosen.src);
  // The descriptor has no `requires`, so no picker opens and no complaints are requested. Its
  // category still goes through the permission check.
  return runDescriptor(
    {
      id: `custom.${chosen.src}`,
      category: 'custom',
      title: [chosen.name || 'Custom Report', chosen.name || 'Ripoti Maalum'],
      description: [source, source],
      // The build uses the collected copy, so edits made in the form while data loads don't reach
      // this run.
      build: (scope) => buildCustomReport(scope, chosen),
    },
    action,
  );
}

export function CustomBuilder() {
  const columns = SOURCE_COLUMNS[fields.src.value].map((column) => ({ value: column, label: column }));
  // The empty value matches the blank group and sort in the config, which mean no grouping and no
  // sorting.
  const columnOrNone = [{ value: '', label: lang('— None —', '— Hakuna —') }, ...columns];
  const directions = [
    { value: 'asc', label: lang('Ascending', 'Kupanda') },
    { value: 'desc', label: lang('Descending', 'Kushuka') },
  ];
  return (
    <Card title={lang('Custom report', 'Ripoti maalum')}>
      <FormGrid>
        <SelectField
          id="cust-src"
          label={lang('Data source', 'Chanzo cha data')}
          options={sources.options()}
          value={fields.src.value}
          onChange={(src) => (config.value = { ...config.value, ...startFrom(src) })}
        />
      </FormGrid>
      <CheckboxGroupField
        id="cust-cols"
        label={lang('Columns', 'Safu')}
        layout="grid"
        options={columns}
        field={fields.cols}
      />
      <FormGrid columns={4}>
        <SelectField
          id="cust-group"
          label={lang('Group by', 'Kusanya kwa')}
          options={columnOrNone}
          field={fields.group}
        />
        <SelectField id="cust-sort" label={lang('Sort by', 'Panga kwa')} options={columnOrNone} field={fields.sort} />
        <SelectField
          id="cust-sort-dir"
          label={lang('Direction', 'Mwelekeo')}
          options={directions}
          field={fields.sortDir}
        />
        <NumberField id="cust-limit" label={lang('Row limit', 'Kikomo cha mistari')} whole field={fields.limit} />
      </FormGrid>
      <Row>
        <Button variant="primary" onClick={() => run('preview')}>
          {lang('Run report', 'Tengeneza ripoti')}
        </Button>
        <Button onClick={() => run('excel')}>Excel</Button>
      </Row>
      <Presets
        store={customPresets}
        name={presetName}
        nameId="cust-preset-name"
        collect={collect}
        savedText={(name) => lang(`Saved preset “${name}”`, 'Mpangilio umehifadhiwa.')}
        onLoad={(preset) => (config.value = { ...BLANK, ...preset })}
      />
    </Card>
  );
}
