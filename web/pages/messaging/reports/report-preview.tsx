/*
 * Draws a delivery report that has already been fetched: a card of summary facts above a table of
 * messages. The server's column list decides the table's layout, and each cell is looked up in its
 * row by the column's key.
 */
import type { DeliveryReport, ReportRow } from '#contract/messaging/sms-requests.ts';
import { sumBy } from '#contract/money.ts';
import { percentOf } from '#contract/numbers.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import type { Column } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { statusBadge } from '../frame/status-badge.ts';

/**
 * Caps the table rows only. The notice spells out 300 in both languages, so the texts must change
 * along with this number.
 */
const MOST_DRAWN = 300;

/**
 * The badge's own tone is kept for the three listed states; another word keeps its label but is
 * shown in the info tone.
 */
function deliveryPill(word: string) {
  const { label, tone } = statusBadge(word);
  return <Badge tone={['delivered', 'failed', 'pending'].includes(word) ? tone : 'info'}>{label}</Badge>;
}

/**
 * Widths are relative weights, 1 when left out. Weights of 1, 1 and 3 add up to 5 and give 20.00%,
 * 20.00% and 60.00%; only the last is above 2 and gets the wide phone layout.
 */
function columnsOf({ columns }: DeliveryReport): Column<ReportRow>[] {
  const allWeights = sumBy(columns, ({ width = 1 }) => width);
  return columns.map(({ key, label, width = 1, align }) => ({
    header: label,
    width: `${percentOf(width, allWeights).toFixed(2)}%`,
    align: align === 'right' ? 'end' : 'start',
    nowrap: align === 'right',
    ...(width > 2 && { phone: 'wide' }),
    // A missing value becomes an empty string. An empty deliveryState is returned as it is, so no
    // blank badge is drawn.
    cell(row) {
      const value = row[key] ?? '';
      if (key === 'recipient') return formatPhone(String(value));
      return key === 'deliveryState' && value ? deliveryPill(String(value)) : value;
    },
  }));
}

export function ReportPreview({ report }: { report: DeliveryReport }) {
  const { length } = report.rows;
  return (
    <>
      {length > MOST_DRAWN && (
        <Notice>
          {lang(
            `Showing the first 300 of ${length} rows. Downloads include all of them.`,
            `Inaonyesha mistari 300 ya kwanza kati ya ${length}. Faili linalopakuliwa lina yote.`,
          )}
        </Notice>
      )}
      <Card id="rep-summary">
        <Facts facts={report.meta.map(([label, value]) => ({ label, value: String(value ?? ''), strong: true }))} />
      </Card>
      <Card flush>
        <Table<ReportRow>
          id="rep-body"
          rows={report.rows.slice(0, MOST_DRAWN)}
          columns={columnsOf(report)}
          empty={lang('No messages matched this filter.', 'Hakuna ujumbe unaolingana na kichujio hiki.')}
        />
      </Card>
    </>
  );
}
