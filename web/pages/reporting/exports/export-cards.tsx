/*
 * Shows a grid of cards, one for each report that can be exported, with a button for CSV and one
 * for Excel. A card holds no data or state: a click passes the report's key and the format to
 * `exportReport`, which fetches, converts and saves. The year is not passed along either, as
 * `exportReport` takes it from the shared choice at the moment of the click.
 */
import {
  ArrowLeftRight,
  ChartColumn,
  Download,
  Gauge,
  Percent,
  Scale,
  TrendingUp,
  Users,
  type LucideIcon,
} from 'lucide-preact';
import type { ReportKey } from '#contract/reporting/report-export.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Grid, Row } from '#ui/screen/layout.tsx';
import { YearScreen } from '../year-screen.tsx';
import { exportReport } from './export-report.ts';

/**
 * `report` is held back for the buttons, and the remaining props go to the card unchanged.
 */
function ExportCard({ report, ...card }: { report: ReportKey; title: string; description: string; icon: LucideIcon }) {
  // Both buttons share these props. `as const` keeps the size as the literal `small` instead of
  // any string, and building them inside the component looks up the busy words on each render.
  const button = { size: 'small', icon: Download, busyLabel: lang('Exporting...', 'Inahamisha...') } as const;
  // Each handler returns the promise of its export, so the button receives it and can follow the
  // work.
  return (
    <Card {...card}>
      <Row>
        <Button {...button} onClick={() => exportReport(report, 'csv')}>
          CSV
        </Button>
        <Button {...button} onClick={() => exportReport(report, 'xlsx')}>
          Excel
        </Button>
      </Row>
    </Card>
  );
}

/**
 * Each `report` must be a `ReportKey`, so a mistyped key fails the type check. A new card needs no
 * change in the export code unless its CSV is to be made in the browser, as for profit and loss
 * and the balance sheet.
 */
export function View() {
  return (
    <YearScreen title={lang('Export Reports', 'Hamisha Ripoti')}>
      <Grid columns={3}>
        <ExportCard
          report="profit-loss"
          icon={TrendingUp}
          title={lang('Profit & Loss', 'Faida na Hasara')}
          description={lang('Income and expenses by account', 'Mapato na matumizi kwa akaunti')}
        />
        <ExportCard
          report="balance-sheet"
          icon={Scale}
          title={lang('Balance Sheet', 'Mizania')}
          description={lang('Assets, liabilities and equity', 'Mali, madeni na mtaji')}
        />
        <ExportCard
          report="cash-flow"
          icon={ArrowLeftRight}
          title={lang('Cash Flow', 'Mtiririko wa Fedha')}
          description={lang('From opening to closing cash', 'Kuanzia salio la mwanzo hadi la mwisho')}
        />
        <ExportCard
          report="vat-report"
          icon={Percent}
          title={lang('VAT Report', 'Ripoti ya VAT')}
          description={lang('VAT charged and claimed', 'VAT iliyotozwa na iliyodaiwa')}
        />
        <ExportCard
          report="sales-summary"
          icon={ChartColumn}
          title={lang('Sales Summary', 'Muhtasari wa Mauzo')}
          description={lang('Invoices by customer', 'Ankara kwa kila mteja')}
        />
        <ExportCard
          report="payroll-report"
          icon={Users}
          title={lang('Payroll Report', 'Ripoti ya Mishahara')}
          description={lang('Salaries and statutory deductions', 'Mishahara na makato ya kisheria')}
        />
        <ExportCard
          report="executive-dashboard"
          icon={Gauge}
          title={lang('Executive Summary', 'Muhtasari wa Uongozi')}
          description={lang('The main figures, month by month', 'Takwimu kuu, mwezi kwa mwezi')}
        />
      </Grid>
    </YearScreen>
  );
}
