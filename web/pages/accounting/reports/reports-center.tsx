/*
 * Draws the reports section at three depths: all categories, the reports of one category, and a
 * single report. The active section alone decides which. `View` reads it and the tiles change it
 * through `showSection`, so a click here and a choice in the sidebar take the same path, and no
 * component keeps a depth of its own.
 */
import { ChevronLeft, ChevronRight } from 'lucide-preact';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { activeSection, showSection } from '#core/page-navigation.ts';
import { ReportKpis } from '#documents/reports/report-body.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Tile } from '#ui/display/card.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { listedReports, reportCategories, type CategoryKey, type ReportCategory } from './catalogue.ts';
import { categoryFigures } from './category-figures.ts';
import { describeReport } from './report-descriptions.ts';
import { AccountingReport } from './report-view.tsx';

/**
 * Swahili puts the number after the noun, so one report gives 'Ripoti 1'.
 */
const reportCount = (count: number) => lang(counted(count, 'report'), `Ripoti ${count}`);
const liveData = () => lang(' · live data', ' · data za sasa');

/**
 * The hub and a category share this element id. That holds because `View` returns only one of them
 * at a time.
 */
function Figures({ of }: { of: CategoryKey | 'overview' }) {
  return <ReportKpis id="rptCatKpis" kpis={categoryFigures(of)} />;
}

function Hub() {
  const categories = lang(
    `${counted(reportCategories.length, 'category', 'categories')}`,
    `Makundi ${reportCategories.length}`,
  );
  return (
    <Screen
      id="tab-reports"
      title={lang('Reports Center', 'Kituo cha Ripoti')}
      description={`${categories} · ${reportCount(listedReports.length)}${liveData()}`}
    >
      <Figures of="overview" />
      <Grid columns={3}>
        {reportCategories.map(({ key, icon, title, reports }) => (
          <Tile
            key={key}
            icon={icon}
            title={title()}
            description={reportCount(reports.length)}
            badge={<ChevronRight size={16} aria-hidden="true" />}
            onClick={() => showSection(`rcat:${key}`)}
          />
        ))}
      </Grid>
    </Screen>
  );
}

/**
 * The way back opens the bare id 'reports', which has neither prefix and therefore ends at the
 * hub.
 */
function Category({ category }: { category: ReportCategory }) {
  return (
    <Screen
      id="tab-reports"
      title={category.title()}
      description={reportCount(category.reports.length) + liveData()}
      moreActions={[
        { label: lang('All categories', 'Makundi yote'), icon: ChevronLeft, run: () => showSection('reports') },
      ]}
    >
      <Figures of={category.key} />
      <Grid columns={3}>
        {category.reports.map(({ key, icon, name }) => (
          <Tile
            key={key}
            icon={icon}
            title={name()}
            description={describeReport(key)}
            badge={<Badge tone="success">{lang('LIVE', 'HAI')}</Badge>}
            onClick={() => showSection(`rpt:${key}`)}
          />
        ))}
      </Grid>
    </Screen>
  );
}

export function View() {
  // Whole ids are compared, so 'rpt:pnl' finds the report whose key is 'pnl'. Reading the signal
  // here also makes the view draw again when the section changes.
  const report = listedReports.find(({ key }) => activeSection.value === `rpt:${key}`);
  if (report) return <AccountingReport listed={report} />;
  const category = reportCategories.find(({ key }) => activeSection.value === `rcat:${key}`);
  // An id that fits no report and no category, such as 'rpt:unknown', shows the hub instead of an
  // empty page.
  return category ? <Category category={category} /> : <Hub />;
}
