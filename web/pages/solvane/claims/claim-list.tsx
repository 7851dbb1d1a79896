import { formatPhone } from '#contract/phone-number.ts';
import type { Claim } from '#contract/solvane/event.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { eventData, perEvent, signed } from '../event-data.ts';
import { eventView, type InEvent } from '../frame/event-view.tsx';
import { claimSearch, searchTest } from '../frame/tab-search.tsx';
import { methodLabel, refusals, savedWithNotice, TAB_NAMES } from '../words.ts';
import { PublicLinks } from './public-links.tsx';

const claims = perEvent((params) => eventData.rows('GET /solvane/events/:eventId/claims', 'claims', { params }));

const kinds = vocabulary({ pledge: ['Pledge', 'Ahadi'], payment: ['Payment', 'Malipo'] });

const statuses = vocabulary({
  pending: ['Waiting', 'Linasubiri', 'warning'],
  approved: ['Approved', 'Limeidhinishwa', 'success'],
  rejected: ['Asked to clarify', 'Ufafanuzi umeombwa', 'neutral'],
});

const detailsOf = (claim: Claim) => dotted(claim.method && methodLabel(claim.method), claim.reference, claim.notes);

function ClaimList({ workspace }: InEvent) {
  useFresh(claims);
  const matches = searchTest(claimSearch.value);
  const reviewClaim = (claim: Claim, decision: 'approved' | 'rejected') =>
    runRequest({
      request: () =>
        eventData.call('POST /solvane/events/:eventId/claims/:claimId/review', {
          params: { ...workspace.params, claimId: claim.id },
          body: signed({ decision }),
        }),
      success: savedWithNotice,
      failure: refusals(),
    });
  return (
    <Screen title={TAB_NAMES.claims()}>
      <RecordList<Claim>
        source={claims}
        rowKey={(claim) => claim.id}
        search={false}
        filter={(claim) => matches(dotted(claim.claimantName, claim.phone, detailsOf(claim)))}
        filterKey={claimSearch.value}
        filters={[statusFilter(statuses.options())]}
        empty={lang(
          'No claims yet. Share the links below with your guests.',
          'Bado hakuna madai. Watumie waalikwa viungo vilivyo hapa chini.',
        )}
        columns={[
          textColumn(WORDS.name(), (claim) => claim.claimantName, {
            strong: true,
            detail: (claim) => formatPhone(claim.phone),
          }),
          textColumn(WORDS.type(), (claim) => kinds.label(claim.kind), { detail: detailsOf, phone: 'wide' }),
          amountColumn(WORDS.amount(), (claim) => claim.claimedAmountTzs),
          dateColumn(WORDS.date(), (claim) => claim.createdAt),
          badgeColumn(WORDS.status(), (claim) => statuses.look(claim.status)),
        ]}
        rowActions={(claim) => [
          claim.status !== 'approved' && { label: WORDS.approve(), run: () => reviewClaim(claim, 'approved') },
          claim.status === 'pending' && {
            label: lang('Reject and ask to clarify', 'Kataa na omba ufafanuzi'),
            danger: true,
            run: () => reviewClaim(claim, 'rejected'),
          },
        ]}
      />
      <PublicLinks workspace={workspace} />
    </Screen>
  );
}

export const View = eventView(ClaimList, [claims]);
