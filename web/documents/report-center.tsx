import { useSignal } from '@preact/signals';
import { FileText } from 'lucide-preact';
import { render } from 'preact';
import { useLayoutEffect } from 'preact/hooks';
import { inPeriod } from '#contract/ledger/report-period.ts';
import { language } from '#core/language.ts';
import { useResource } from '#core/requests/resource.ts';
import { Tile } from '#ui/display/card.tsx';
import { initialPeriod } from '#ui/period/period-options.ts';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { exportExcel, openManagementReport } from './report-exports.ts';
import { periodRange } from './reports/periods.ts';
import { ReportKpis } from './reports/report-body.tsx';
import { ReportView } from './reports/report-view.tsx';
import { asResult, type ReportCenterConfig } from './reports/report.ts';

interface ReportCenterProps extends ReportCenterConfig {
  /** The report to show, for a page that keeps it in its address or sidebar; the hub when absent. */
  reportKey?: string;
  /** Builds the figures again whenever it changes. */
  revision?: unknown;
}

function ReportHub({ hub, moduleLabel, idPrefix, defs, revision, onOpen }: ReportCenterProps) {
  // The figures are an extra here: when they fail, the hub simply goes without them.
  const kpis = useResource(async () => asResult((await hub?.kpis?.()) ?? []), [language.value, revision]);
  return (
    <Screen title={hub?.title || moduleLabel}>
      <ReportKpis id={`${idPrefix}HubKpis`} kpis={kpis.data} />
      <Grid columns={3}>
        {defs.map(({ key, label, desc, icon = FileText }) => (
          <Tile key={key} title={label} description={desc} icon={icon} onClick={() => onOpen?.(key)} />
        ))}
      </Grid>
    </Screen>
  );
}

/** A module's reports as a whole screen: a hub of cards, and each report with its period and exports. */
export function ReportCenter(props: ReportCenterProps) {
  const { defs, hub, reportKey } = props;
  const openKey = useSignal(reportKey);
  const period = useSignal(initialPeriod(props.periods?.[0]?.value ?? 'month'));
  useLayoutEffect(() => void (openKey.value = reportKey), [reportKey]);

  function open(key?: string) {
    openKey.value = key;
    if (key) props.onOpen?.(key);
    else props.onHub?.();
  }

  const definition = defs.find(({ key }) => key === openKey.value) ?? (hub ? undefined : defs[0]);
  if (!definition) return <ReportHub {...props} onOpen={open} />;
  return <ReportView config={props} definition={definition} period={period} revision={props.revision} onOpen={open} />;
}

/** Draws the center into an element, for callers that are not components. */
function mount({ el, ...config }: ReportCenterConfig & { el: HTMLElement }) {
  let revision = 0;
  let reportKey: string | undefined;

  function show(key?: string) {
    reportKey = key;
    render(
      <ReportCenter {...config} reportKey={reportKey} revision={(revision += 1)} onOpen={open} onHub={showHub} />,
      el,
    );
  }

  function open(key: string) {
    show(key);
    config.onOpen?.(key);
  }

  function showHub() {
    show();
    config.onHub?.();
  }

  show();
  return { render: () => show(reportKey), open };
}

/** @public */
export const VexlaReportCenter = { mount, periodRange, inRange: inPeriod, exportExcel, openManagementReport };

Object.assign(globalThis, { VexlaReportCenter });
