/*
 * Turns the words and values of a generated report into display text in the current language.
 * `formatReportMetricValue` chooses by format and sends plain text on to `reportText`.
 */
import type { ReportValue, ValueFormat } from '#contract/microfinance/reports/generated-report.ts';
import { noteInSwahili, reportTextInSwahili } from '#contract/microfinance/reports/report-words.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';

/**
 * Text without a Swahili entry stays as the server wrote it.
 */
export function reportText(text: string): string {
  return lang(text, reportTextInSwahili(text) ?? text);
}

export function noteText(note: string): string {
  const text = lang(note, noteInSwahili(note) ?? note);
  // Runs after the translation, so the word lookup still sees the note with its original dates.
  return text.replaceAll(/\b\d{4}-\d\d-\d\d\b/g, (day) => formatCalendarDate(day));
}

export function formatReportMetricValue(value: ReportValue, format: ValueFormat = 'text'): string {
  // Only null and undefined give a dash; a real 0 is formatted as a figure.
  if (value == null) return '—';
  const figure = Number(value) || 0;
  switch (format) {
    case 'currency':
      return formatMoney(figure);
    case 'percent':
      // The figure is not multiplied by 100: 12.5 means 12.5%, and 0.125 stays below one percent.
      return `${formatNumber(figure, 2)}%`;
    case 'ratio':
      return figure.toFixed(2);
    case 'count':
      return formatNumber(figure, 3);
    case 'date':
      // If the formatter returns nothing, the raw value is shown.
      return formatCalendarDate(String(value)) || String(value);
    default:
      return typeof value === 'number' ? formatNumber(value, 2) : reportText(value);
  }
}
