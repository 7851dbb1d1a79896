/*
 * Draws posts as a table of weekdays against four parts of the day. Posts are grouped under the
 * cell that heatCellOf() gives them, each cell shows its number of posts, and its engagement
 * relative to the strongest cell sets the --heat style value. A legend with fixed shades closes
 * the table.
 */
import { sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { weekdayName } from '#core/time/dates.ts';
import { NoChartData } from '#ui/charts/chart-frame.tsx';
import { Text } from '#ui/display/text.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { heatCellOf } from './analytics-rules.ts';
import './heatmap.css';

/**
 * The order of the rows. The cell keys use the position in this list and not the weekday number,
 * so weekday 1 is row 0 and weekday 0 is row 6; heatCellOf() has to number its rows the same way.
 */
const WEEKDAYS = [1, 2, 3, 4, 5, 6, 0];
/**
 * Fixed legend shades, independent of the posts. The last one equals the highest value a cell can
 * reach, 0.08 + 0.72.
 */
const SWATCHES = [0.03, 0.15, 0.35, 0.55, 0.8];

interface HeatPost {
  moment: string;
  engagement: number;
}

const engagementIn = (posts: HeatPost[]) => sumBy(posts, ({ engagement }) => engagement);

/** How many posts went out in each part of the week, shaded by the engagement that they got. */
export function Heatmap({ posts }: { posts: HeatPost[] }) {
  if (posts.length === 0)
    return <NoChartData text={lang('Post content to see your best times', 'Chapisha ili uone nyakati zako bora')} />;
  // The position here is the column number in the cell key, so the order must match the second
  // number from heatCellOf().
  const slots = [
    lang('Morning', 'Asubuhi'),
    lang('Afternoon', 'Mchana'),
    lang('Evening', 'Jioni'),
    lang('Night', 'Usiku'),
  ];
  // The pair is joined to text such as "2,1" because a Map compares arrays by identity, and the
  // lookup below builds the same text from row and column.
  const cells = Map.groupBy(posts, ({ moment }) => heatCellOf(moment).join());
  // The floor of 1 avoids dividing by zero when no post got any engagement.
  const most = Math.max(1, ...[...cells.values()].map(engagementIn));

  // A slot without posts has no group in the map, so its list arrives undefined and becomes empty.
  function cell(day: string, slot: string, own: HeatPost[] = []) {
    // With 50 engagements against a strongest cell of 200 this is 0.25, which gives a heat of 0.08
    // + 0.72 × 0.25 = 0.26. Below 0.01 the heat is 0, though the cell still shows how many posts
    // it has.
    const intensity = engagementIn(own) / most;
    const engagement = formatNumber(engagementIn(own));
    const title = lang(
      `${day} ${slot}: ${counted(own.length, 'post')}, ${engagement} engagement`,
      `${day} ${slot}: machapisho ${own.length}, mwitikio ${engagement}`,
    );
    return (
      <td class="heat" title={title} style={{ '--heat': intensity < 0.01 ? 0 : 0.08 + 0.72 * intensity }}>
        {own.length || ''}
      </td>
    );
  }

  return (
    <Stack gap="small">
      <table class="heatmap">
        <tbody>
          <tr>
            <td />
            {slots.map((slot) => (
              <th scope="col">{slot}</th>
            ))}
          </tr>
          {WEEKDAYS.map((weekday, row) => (
            <tr>
              <th scope="row">{weekdayName(weekday, 'short')}</th>
              {slots.map((slot, column) => cell(weekdayName(weekday, 'short'), slot, cells.get(`${row},${column}`)))}
            </tr>
          ))}
        </tbody>
      </table>
      <Row gap="tight" justify="end">
        <Text size="small" tone="neutral">
          {lang('Less', 'Kidogo')}
        </Text>
        {SWATCHES.map((heat) => (
          <span class="heat" style={{ '--heat': heat }} />
        ))}
        <Text size="small" tone="neutral">
          {lang('More engagement', 'Mwitikio zaidi')}
        </Text>
      </Row>
    </Stack>
  );
}
