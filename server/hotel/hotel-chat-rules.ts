/*
 * Answers a question about occupancy, in English or Swahili, from the stored day snapshots. The
 * reader's right is checked before any snapshot is read, and a refusal comes back as ordinary
 * answer text. Days without `sentToAiCpaAt` are dropped, and what remains becomes a table or, if
 * nothing remains, a sentence.
 */
import { inBoth } from '#contract/both-languages.ts';
import { defineChatRules, markdownTable } from '#server/outside/language-model.ts';
import { can } from '#server/platform/company/rights.ts';
import { hotelRights } from './hotel-rights.ts';
import { snapshots } from './records.ts';

const DAYS_TOLD = 7;

defineChatRules([
  {
    asks: /occupancy|ujazo wa vyumba/i,
    example: inBoth(["What was the hotel's occupancy this week?", 'Ujazo wa vyumba ulikuwaje wiki hii?']),
    modules: ['hotel'],
    answer(context) {
      if (!can(context, hotelRights.right('snapshots.read')))
        return {
          text: inBoth([
            "Your role does not let you see the hotel's figures.",
            'Jukumu lako halikuruhusu kuona takwimu za hoteli.',
          ]),
        };
      // One day more than `DAYS_TOLD` is fetched because the filter drops an unfinished day: of
      // eight snapshots with one still open, seven rows remain.
      const rows = snapshots
        .latest(context, DAYS_TOLD + 1)
        .filter(({ sentToAiCpaAt }) => sentToAiCpaAt)
        .map(({ snapshotDate, kpis }) => [
          snapshotDate,
          kpis.occupancyPct,
          kpis.reservations,
          kpis.cancellations,
          kpis.complaints,
        ]);
      const headings = [
        inBoth(['Day', 'Siku']),
        inBoth(['Occupancy %', 'Ujazo %']),
        inBoth(['Reservations', 'Nafasi zilizowekwa']),
        inBoth(['Cancellations', 'Zilizoghairiwa']),
        inBoth(['Complaints', 'Malalamiko']),
      ];
      return {
        text:
          rows.length > 0
            ? markdownTable(headings, rows)
            : inBoth(['The hotel has no finished day yet.', 'Hoteli bado haina siku iliyokamilika.']),
      };
    },
  },
]);
