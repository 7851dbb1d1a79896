/*
 * Draws the payroll tab: a heading with its actions above a table of the served payroll runs. The
 * table takes its rows from the shared payrollRuns resource, so nothing is fetched or held here. A
 * click on a row and the View action in it both go through one helper to the detail of the run,
 * while the header actions lead to the payroll dialog, the rates dialog or the settings section. A
 * run that lacks a total counts as 0 in the amount columns.
 */
import { Banknote, Percent, Settings } from 'lucide-preact';
import type { ServedRun } from '#contract/hr-payroll/payroll-run.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { couldNotLoad, noRecordsYet } from '../common-words.ts';
import { payrollRuns, runLook, runName } from './payroll-data.ts';
import { viewPayrollRun } from './run-detail.tsx';
import { openRunPayrollModal } from './run-payroll-dialog.tsx';
import { openStatutoryRates } from './statutory-rates-dialog.tsx';

/**
 * The void drops whatever viewPayrollRun returns, so neither the row click nor the row action
 * hands the table something to wait for.
 */
const view = (run: ServedRun) => void viewPayrollRun(run.payrollRunId);

export function View() {
  return (
    <Screen
      id="tab-payroll"
      title={lang('Payroll', 'Mishahara')}
      mainAction={{ label: lang('Run Payroll', 'Andaa Mishahara'), icon: Banknote, run: openRunPayrollModal }}
      moreActions={[
        { label: WORDS.settings(), icon: Settings, run: () => showSection('settings') },
        { label: lang('Statutory Rates', 'Viwango vya Kisheria'), icon: Percent, run: openStatutoryRates },
      ]}
    >
      <RecordList<ServedRun>
        source={payrollRuns}
        rowKey={(run) => run.payrollRunId}
        search={false}
        failed={couldNotLoad()}
        empty={noRecordsYet('Bado hakuna mishahara — andaa ya kwanza.')}
        columns={[
          {
            header: WORDS.period(),
            cell: runName,
            // What the cell displays and what the column holds as its value differ: the name is
            // for reading, the value is the start of the period.
            value: (run) => run.periodStart,
            detail: (run) => run.payrollRunNumber,
            strong: true,
          },
          amountColumn(lang('Base Salaries', 'Mishahara ya Msingi'), (run) => run.totalBaseSalary ?? 0),
          amountColumn(lang('Net Pay', 'Mshahara Halisi'), (run) => run.totalNetPay ?? 0, { strong: true }),
          amountColumn(lang('Deductions', 'Makato'), (run) => run.totalDeductions ?? 0),
          badgeColumn(WORDS.status(), runLook),
          dateColumn(lang('Created', 'Imeundwa'), (run) => run.createdAt),
        ]}
        onRowClick={view}
        rowActions={(run) => [{ label: WORDS.view(), run: () => view(run) }]}
      />
    </Screen>
  );
}
