/*
 * Lists the firm's parties with a search, a filter by kind and, for each party, the cases it takes
 * part in. Three lists feed it: the parties, the links between parties and cases, and the cases
 * themselves. The links are grouped by party and joined to the cases by matterId while a row is
 * drawn, so the rows appear before the links or cases are there.
 */
import { computed, signal } from '@preact/signals';
import type { Party } from '#contract/attorneys/firm.ts';
import { vxTaxIdLine } from '#contract/documents/tax-id.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { LoadFailure } from '#ui/feedback/loaded.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { may } from '../access.ts';
import { firm, parties } from '../firm-data.ts';
import { FirmScreen } from '../firm-screen.tsx';
import { partyRoleTerms } from '../labels/own-terms.ts';
import { caseLabel, partyName } from '../labels/record-names.ts';
import { entityKinds } from '../labels/terms.ts';
import { openCase } from '../open-case.ts';
import { partySearch } from '../search/record-search.ts';
import { ServerSearch } from '../search/server-search.tsx';
import './party-list.css';

/**
 * The dialog's code is fetched on the first edit, and nothing opens if forDialog returns nothing.
 */
const editParty = async (party: Party) => void (await forDialog(import('./party-dialog.tsx')))?.openPartyDialog(party);

/**
 * One signal drives both the server search and the list's own filter. It lives outside the
 * component, so the typed text outlasts a visit to another section.
 */
const query = signal('');
const links = firm.list('GET /attorneys/matter-parties', 'links?');
/**
 * A case beyond the first 5000 has no entry in the map below, and its button then carries a
 * general word in place of the number and title.
 */
const linkedMatters = firm.list('GET /attorneys/matters', 'matters?', { query: { limit: 5000 } });

/**
 * Stays without a map until the links have loaded. That is how a cell tells "not known yet" from
 * "no cases", so an empty map must not be put in its place.
 */
const linksByParty = computed(() => links.data && Map.groupBy(links.data, ({ partyId }) => partyId));
const linkedById = computed(() => new Map(linkedMatters.data?.map((matter) => [matter.matterId, matter])));

/**
 * A party may have several roles in one case and gets a button for each, which is why the key
 * joins the case and the role.
 */
function PartyCases({ partyId }: { partyId: string }) {
  // A dash while the links are unknown; only a loaded map without this party justifies saying that
  // it is not linked.
  if (!linksByParty.value) return <Text tone="neutral">—</Text>;
  const own = linksByParty.value.get(partyId);
  if (!own) return <Text tone="neutral">{lang('Not linked to any case', 'Hajaunganishwa na shauri lolote')}</Text>;
  return (
    <Stack gap="tight" align="start">
      {own.map(({ matterId, role }) => {
        // The case may be absent from the map. The button still works, because opening needs only
        // the matterId of the link.
        const matter = linkedById.value.get(matterId);
        return (
          <Button key={matterId + role} variant="link" class="party-case" onClick={() => openCase(matterId)}>
            <b>{partyRoleTerms.label(role)}</b> · {matter ? caseLabel(matter) : lang('Case', 'Shauri')}
          </Button>
        );
      })}
    </Stack>
  );
}

/**
 * Without the right to write, a row's action is false instead of an edit entry, and the list can
 * still be read.
 */
export function View() {
  useFresh(parties);
  useFresh(links);
  const mayWrite = may('parties.write');
  // A failure of the links is shown above the list and retried by itself, so the parties stay
  // usable without their cases.
  const linkState = links.state.value;
  return (
    <FirmScreen section="parties" title={lang('Parties', 'Wahusika')}>
      <ServerSearch query={query} among={[partySearch]} />
      {linkState.status === 'failed' && <LoadFailure failure={linkState.failure} onRetry={() => links.reload()} />}
      <RecordList<Party>
        source={parties}
        rowKey={(party) => party.partyId}
        query={query}
        search={lang('Search name, phone, TIN or ID…', 'Tafuta jina, simu, TIN au kitambulisho…')}
        searchText={partySearch.textOf}
        filters={[
          {
            label: lang('Kind', 'Aina'),
            all: lang('All kinds', 'Aina zote'),
            options: entityKinds.options(),
            // Must return a key of entityKinds, as the filter's options are built from those keys.
            value: (party) => party.kind,
          },
        ]}
        empty={lang(
          'No parties yet. Add the people and organisations on the other side of your cases.',
          'Bado hakuna wahusika. Ongeza watu na taasisi za upande wa pili wa mashauri yako.',
        )}
        columns={[
          textColumn(lang('Party', 'Mhusika'), partyName, {
            strong: true,
            // The line below the name joins the kind with the tax number.
            detail: (party) => dotted(entityKinds.label(party.kind), vxTaxIdLine('TIN', party.tin, ' ')),
          }),
          phoneColumn((party) => party.phone),
          { header: lang('Cases', 'Mashauri'), cell: ({ partyId }) => <PartyCases partyId={partyId} />, phone: 'wide' },
        ]}
        rowActions={(party) => [mayWrite && { label: WORDS.edit(), run: () => editParty(party) }]}
      />
    </FirmScreen>
  );
}
