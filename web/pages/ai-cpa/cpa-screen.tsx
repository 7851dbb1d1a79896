/*
 * Wraps a section in the shared screen frame, with the fiscal year picker as its control and the
 * export of all statements as its main action. The picker writes to the shared choices signal,
 * from which the statements, their periods and the headline figures are derived, so a change here
 * reaches them without any props.
 */
import { Download } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { currentFiscalYear, previousFiscalYear } from '#core/time/fiscal-year.ts';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { choices } from './statements/chosen-statements.ts';
import { cpaExportAll } from './statements/export-statements.ts';
import { StatementKpis } from './statements/statement-kpis.tsx';

interface CpaScreenProps {
  title: string;
  /** The figures stand above every section, but on a phone only above the statements that they sum up. */
  isStatements?: boolean;
  children: ComponentChildren;
}

/** A screen under the fiscal year's picker and its headline figures. */
export function CpaScreen({ title, isStatements, children }: CpaScreenProps) {
  // A new year replaces the whole choices object, so each panel's period goes back to its default.
  // A quarter picked in one year is stored by its own dates and would not be offered in the other.
  const yearSelect = (
    <FilterSelect
      id="fySelect"
      label={lang('Fiscal year', 'Mwaka wa fedha')}
      options={[
        { value: 'current', label: currentFiscalYear().detailedLabel },
        { value: 'previous', label: previousFiscalYear().detailedLabel },
      ]}
      value={choices.value.year}
      onChange={(year) => (choices.value = { year })}
    />
  );
  const description = lang(
    'Audit-ready financial statements — pull, review, export',
    'Taarifa za fedha tayari kwa ukaguzi — pata, kagua, hamisha',
  );
  return (
    <Screen
      title={title}
      description={description}
      controls={yearSelect}
      mainAction={{ label: lang('Export All Statements', 'Hamisha Taarifa Zote'), icon: Download, run: cpaExportAll }}
    >
      {(isStatements || !isPhoneLayout.value) && <StatementKpis />}
      {children}
    </Screen>
  );
}
