/*
 * Chooses the record list that suits the shared view. Settlements get a source filtered by status,
 * the other lists are drawn from their kind alone, and a view that matches no test shows nothing.
 */
import { SETTLEMENT_VIEWS } from '#contract/farming/workspace.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { KindList } from '../records/kind-list.tsx';
import { contractKind, farmerKind, inputKind, intakeKind, settlementKind, visitKind } from '../records/record-kinds.ts';
import { view } from './workspace-view.ts';

const look = () => ({
  empty: lang('No records yet.', 'Bado hakuna rekodi.'),
  emptyAction: false as const,
});

function Settlements({ status }: { status: string | undefined }) {
  const source = companyData.useList('GET /contract-farming/settlements', 'settlements?', { query: { status } });
  return <KindList kind={settlementKind} source={source} {...look()} />;
}

/** The records behind the view on show. */
export function LiveList() {
  const { primary, secondary } = view.value;
  if (primary === 'settlements') return <Settlements status={SETTLEMENT_VIEWS[secondary]} />;
  // The keys differ by kind, so switching views mounts a new list and does not carry one list's
  // state into the next.
  if (primary === 'harvest') return <KindList key="intakes" kind={intakeKind} {...look()} />;
  // Tested before the farmers view, which would otherwise take the contracts tab when both match.
  if (secondary === 'contracts') return <KindList key="contracts" kind={contractKind} {...look()} />;
  if (primary === 'farmers') return <KindList key="farmers" kind={farmerKind} {...look()} />;
  if (secondary === 'input-distribution') return <KindList key="inputs" kind={inputKind} {...look()} />;
  return primary === 'field-work' ? <KindList key="visits" kind={visitKind} {...look()} /> : null;
}
