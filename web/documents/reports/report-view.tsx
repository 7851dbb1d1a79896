/*
 * Shows one report of a center with its choice of report and period, and offers its exports. The
 * chosen period gives a range, the range and the definition feed a resource that builds the
 * report, and the result goes both to `ReportBody` and, as `shown`, to the actions. A config with
 * `outputs` replaces the usual files, print and management report with the module's own. Where the
 * actions stand depends on whether the screen has a title and on the phone layout.
 */
import type { Signal } from '@preact/signals';
import { Download, FileChartColumn, FileSpreadsheet, FileText, Printer } from 'lucide-preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { dotted } from '#core/dotted.ts';
import { lang, language } from '#core/language.ts';
import { useResource } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { chosenOption, chosenPeriod, type PeriodChoice } from '#ui/period/period-options.ts';
import { PeriodPicker } from '#ui/period/period-picker.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Stack, Toolbar } from '#ui/screen/layout.tsx';
import { ActionButton } from '#ui/screen/screen-actions.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { usualPeriods } from './periods.ts';
import {
  coverageOf,
  managementDefinitions,
  printReport,
  saveAsExcel,
  saveAsWord,
  showManagementReport,
  type ShownReport,
} from './report-actions.ts';
import { ReportBody } from './report-body.tsx';
import {
  asResult,
  type BuiltReport,
  type ReportCenterConfig,
  type ReportDefinition,
  type ReportOutputs,
} from './report.ts';

interface ReportViewProps {
  config: ReportCenterConfig;
  definition: ReportDefinition;
  period: Signal<PeriodChoice>;
  /**
   * Any new value makes the built report stale, though its period and key are unchanged.
   */
  revision: unknown;
  /** With no key, goes back to the hub. */
  onOpen: (key?: string) => void;
}

/** On the report that is on screen. They wait while there is none. */
function exportMenu(
  shown: (ShownReport & BuiltReport) | undefined,
  { saveExcel }: ReportDefinition,
  own?: ReportOutputs,
) {
  const usual = [
    {
      label: 'Excel (.xlsx)',
      icon: FileSpreadsheet,
      // A definition's own `saveExcel` takes the place of the usual workbook only. Word and print
      // stay as they are.
      run: () => shown && (saveExcel ? saveExcel(shown.report, shown.coverage) : saveAsExcel(shown)),
    },
    { label: 'Word (.doc)', icon: FileText, run: () => shown && saveAsWord(shown) },
    { label: lang('Print / PDF', 'Chapisha / PDF'), icon: Printer, run: () => shown && printReport(shown) },
  ];
  // Undefined without `own`, which lets the usual three through below. An empty list of files
  // would stay empty.
  const actions = own?.files.map(({ label, save }) => ({
    label,
    icon: FileSpreadsheet,
    run: () => shown && save(shown),
  }));
  return { label: WORDS.export(), icon: Download, disabled: !shown, actions: actions ?? usual };
}

export function ReportView({ config, definition, period, revision, onOpen }: ReportViewProps) {
  const periods = config.periods ?? usualPeriods();
  const range = chosenPeriod(periods, period.value);
  // The resource starts again by the definition's key and not by its identity, so a definition
  // made anew on each render causes no reload. The ref lets a later build still use the newest
  // one.
  const latest = useRef(definition);
  latest.current = definition;
  // The range is compared by its two days, since the object itself may be new each time. The
  // language is among the keys because builders put translated words into the report.
  const built = useResource(
    async () => asResult(await latest.current.build(range)),
    [definition.key, range?.start, range?.end, language.value],
  );
  // What is shown stays, with its sorting and its page, until the new figures are ready.
  useLayoutEffect(() => built.invalidate(), [revision]);
  // The title is filled in for the heading and the exports. `ReportBody` gets the data without it.
  const report = built.data && { ...built.data, title: built.data.title || definition.label };
  // The kind of period is named only where there are days to name: not for all time, nor for an
  // undated report.
  const kind = config.namesPeriod && range && !definition.isUndated && chosenOption(periods, period.value)?.label;
  const coverage = dotted(kind, coverageOf(definition, range));
  const isPhone = isPhoneLayout.value;
  const { outputs } = config;
  // Empty when the module has `outputs`, whose own management report is then opened instead.
  const covered = outputs ? [] : managementDefinitions(config, definition.key);
  const managementLabel = lang('Management Report', 'Ripoti ya Usimamizi');

  const openManagement = () =>
    outputs ? outputs.openManagementReport(range) : showManagementReport(config, covered, range);
  const hasManagement = Boolean(outputs || covered[0]);
  // Undefined until a report has been built. The menu is then disabled, and each `run` checks it
  // again.
  const shown = report && { config, report, coverage, range };
  const exports = exportMenu(shown, definition, outputs);
  // A button of its own only for a module's `outputs`. Otherwise printing is the last entry of the
  // export menu.
  const print = outputs && {
    label: WORDS.print(),
    icon: Printer,
    disabled: !shown,
    run: () => shown && outputs.print(shown),
  };

  const actions = (
    <>
      {print && <ActionButton action={print} />}
      <Menu {...exports} />
      {hasManagement && (
        <Button
          id={`${config.idPrefix}Mgmt`}
          variant="primary"
          icon={FileChartColumn}
          aria-label={covered[0] && `${managementLabel}: ${covered[0].label}`}
          onClick={openManagement}
        >
          {managementLabel}
        </Button>
      )}
    </>
  );

  const { failureText = () => lang('Could not build this report.', 'Imeshindwa kuandaa ripoti hii.') } = config;
  const state = built.state.value;
  const failed = state.status === 'failed' ? failureText(state.failure) : undefined;

  // The toolbar is left out only when it would be empty: the title carries the actions, the choice
  // of report is hidden and the report has no period.
  const hasToolbar = config.hideTitle || !config.hideTypeSelect || !definition.isUndated;
  const content = (
    <>
      {hasToolbar && (
        <Toolbar actions={config.hideTitle && actions}>
          {!config.hideTypeSelect && (
            <FilterSelect
              label={lang('Report', 'Ripoti')}
              options={config.defs.map(({ key, label }) => ({ value: key, label }))}
              value={definition.key}
              onChange={onOpen}
            />
          )}
          {!definition.isUndated && (
            <PeriodPicker options={periods} value={period.value} onChange={(choice) => (period.value = choice)} />
          )}
        </Toolbar>
      )}
      <Stack id={`${config.idPrefix}Body`}>
        <Loaded resource={built} failed={failed}>
          {(data) => <ReportBody report={data} idPrefix={config.idPrefix} />}
        </Loaded>
      </Stack>
    </>
  );

  // Without a title there is no `Screen` to hold the actions, so the toolbar has them.
  if (config.hideTitle) return <Stack>{content}</Stack>;
  // On a phone the same actions move from the controls to the further actions, where entries that
  // do not apply are passed as undefined or false.
  return (
    <Screen
      id={config.screenId}
      title={report?.title ?? definition.label}
      description={dotted(coverage, report?.note)}
      controls={!isPhone && actions}
      moreActions={
        isPhone
          ? [print, exports, hasManagement && { label: managementLabel, icon: FileChartColumn, run: openManagement }]
          : []
      }
      onBack={config.hub && (() => onOpen())}
    >
      {content}
    </Screen>
  );
}
