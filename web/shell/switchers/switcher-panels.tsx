/*
 * Builds the contents of the company and shop dropdowns as sections for ChoicePanel. Rows are made
 * from the signals and the active ids at each render, and a click closes the panel before the
 * change is handed to askAndLeave. Throughout, the value 'all' stands for having no active branch
 * or shop, which the session keeps as an empty id.
 */
import { lang } from '#core/language.ts';
import { chosenBranchId, getActiveBranchId, getActiveWarehouseId } from '#core/session/active-location.ts';
import { homeBranch, homeShop, isBranchScoped, ownBranches } from '#core/session/location-scope.ts';
import { actor, companyName, tenantId } from '#core/session/session-store.ts';
import { askAndLeave } from '../links/leaving.ts';
import { AccountRows } from '../top-bar/account-rows.tsx';
import type { PanelProps } from '../top-bar/dropdown.tsx';
import { ChoicePanel, type ChoiceSection } from './choice-panel.tsx';
import { memberCompanies, switchCompany } from './company-switch.ts';
import { applyBranchChange, applyWarehouseChange, knownBranches, offeredWarehouses } from './scope-change.ts';

/** With this many entries the panel gets a search field. */
const SEARCH_FROM = 4;

/** A switch loads the page afresh, or at least the data that its forms are filled from. */
function closing(close: () => void, apply: () => unknown) {
  // The change is passed on as a function and not run here, so askAndLeave decides whether and
  // when it happens. The panel is closed first and stays closed whatever the answer.
  return () => {
    close();
    void askAndLeave(apply);
  };
}

function companySection(close: () => void): ChoiceSection {
  // Until the list of companies is there, the session's own company stands in as a single current
  // row, so the section is not empty while loading or after a failed read.
  const companies = memberCompanies.data ?? [{ tenantId: tenantId(), displayName: companyName(), current: true }];
  const failed = memberCompanies.state.value.status === 'failed';
  return {
    heading: lang('Companies', 'Kampuni'),
    rows: companies.map((company) => ({
      label: company.displayName || company.tenantId,
      hint: company.productHint,
      current: company.current,
      choose: company.current ? close : closing(close, () => switchCompany(company.tenantId)),
    })),
    note: failed
      ? lang('Could not load your other companies.', 'Imeshindwa kupakia kampuni zako nyingine.')
      : undefined,
  };
}

/** With everything on show, nothing else tells where an entry goes. */
function newEntriesNote(place: { name: string } | undefined): string | undefined {
  return place && lang(`New entries go to ${place.name}.`, `Rekodi mpya zinaingia ${place.name}.`);
}

function branchSection(close: () => void): ChoiceSection {
  const heading = lang('Branches', 'Matawi');
  const member = actor.value ?? {};
  const branches = ownBranches(knownBranches.value, member);
  // The note about new entries is needed only when several branches are on show and none is
  // active. With a single branch there is no doubt where an entry goes.
  const goesHome = branches.length > 1 && !getActiveBranchId();
  const homeNote = goesHome ? newEntriesNote(homeBranch(branches, member)) : undefined;
  if (isBranchScoped(member)) {
    // These rows carry no choose function, so the panel draws them as locked text: a scoped member
    // sees the assigned branches but cannot switch between them here.
    const rows = branches.map((branch) => ({ label: branch.name || branch.branchId, current: true }));
    const note = lang('You are assigned to this branch', 'Umepangiwa tawi hili');
    // The assignment note takes the place of missing rows. As soon as one branch is known its row
    // says enough, and from two on the home note may appear.
    return { heading, rows, note: rows.length === 0 ? note : homeNote };
  }
  if (branches.length === 0) return { heading, rows: [], note: lang('No branches yet', 'Bado hakuna matawi') };

  // An empty active id is read as 'all', so the 'All branches' row is the current one until a
  // branch is picked.
  const row = (value: string, label: string) => ({
    label,
    current: value === (getActiveBranchId() || 'all'),
    choose: closing(close, () => applyBranchChange(value)),
  });
  const rows = branches.map(({ branchId, name, isHq }) => row(branchId, `${isHq ? '★ ' : ''}${name || branchId}`));
  return { heading, rows: [row('all', lang('All branches', 'Matawi yote')), ...rows], note: homeNote };
}

export function BusinessPanel({ close }: PanelProps) {
  const companies = companySection(close);
  // One company and three known branches make 4 and bring the search field; with two branches the
  // total is 3 and it stays away.
  const isLong = companies.rows.length + knownBranches.value.length >= SEARCH_FROM;
  return (
    <>
      <ChoicePanel
        sections={[companies, branchSection(close)]}
        searchLabel={isLong && lang('Search companies and branches', 'Tafuta kampuni na matawi')}
      />
      <AccountRows />
    </>
  );
}

export function WarehousePanel({ close }: PanelProps) {
  const places = offeredWarehouses.value;
  // The branch name is a hint only while no branch is chosen, when shops of several branches can
  // stand side by side. The 'all' row passes no branch id and so gets no hint.
  const row = (value: string, label: string, branchId?: string) => ({
    label,
    hint: chosenBranchId() ? undefined : knownBranches.value.find((branch) => branch.branchId === branchId)?.name,
    current: value === (getActiveWarehouseId() || 'all'),
    choose: closing(close, () => applyWarehouseChange(value)),
  });
  const rows = places.map(({ warehouseId, name, branchId }) => row(warehouseId, name, branchId));
  const member = actor.value ?? {};
  // The home shop is looked up within the active branch, or else within the member's home branch.
  // If neither exists, an empty id is passed on.
  const branchId = getActiveBranchId() || homeBranch(knownBranches.value, member)?.branchId;
  return (
    <ChoicePanel
      sections={[
        {
          heading: lang('Shops and warehouses', 'Maduka na maghala'),
          rows: [row('all', lang('All shops', 'Maduka yote')), ...rows],
          note: getActiveWarehouseId() ? undefined : newEntriesNote(homeShop(places, branchId ?? '', member)),
        },
      ]}
      searchLabel={places.length >= SEARCH_FROM && lang('Search shops and warehouses', 'Tafuta maduka na maghala')}
    />
  );
}
