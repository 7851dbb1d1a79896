import { lang } from '#core/language.ts';
import { BranchSelect } from '#features/branch-select.tsx';
import { FilterSelect } from '#ui/filter-select.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { presetDays, scope, scopeBranchId, type Preset } from './pos-data.ts';

function change(changes: Partial<typeof scope.value>): void {
  scope.value = { ...scope.value, ...changes };
}

export function ScopeFilter() {
  const { preset, from, to } = scope.value;
  const presets: { value: Preset; label: string }[] = [
    { value: 'today', label: lang('Today', 'Leo') },
    { value: 'yesterday', label: lang('Yesterday', 'Jana') },
    { value: 'week', label: lang('This week', 'Wiki hii') },
    { value: 'month', label: lang('This month', 'Mwezi huu') },
    { value: 'last-month', label: lang('Last month', 'Mwezi uliopita') },
    { value: 'custom', label: lang('Custom range', 'Kipindi maalum') },
  ];
  return (
    <>
      <FilterSelect
        id="preset"
        label={lang('Period', 'Kipindi')}
        options={presets}
        value={preset}
        onChange={(chosen) => change({ preset: chosen, ...presetDays(chosen) })}
      />
      {preset === 'custom' && (
        <>
          <DateField
            id="dateFrom"
            aria-label={lang('From date', 'Kuanzia tarehe')}
            max={to}
            value={from}
            onChange={(day) => day && change({ from: day })}
          />
          <DateField
            id="dateTo"
            aria-label={lang('To date', 'Hadi tarehe')}
            min={from}
            value={to}
            onChange={(day) => day && change({ to: day })}
          />
        </>
      )}
      <BranchSelect id="branchFilter" value={scopeBranchId()} onChange={(branchId) => change({ branchId })} />
    </>
  );
}
