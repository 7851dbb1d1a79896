import type { Words } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { type Loadable, Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { type OptionalItems, present } from '#ui/present.ts';
import { Row } from '#ui/screen/layout.tsx';

export interface Kpi<Context> {
  label: Words;
  /** Left out for a role that sees no prices. */
  money?: boolean;
  compute: (context: Context) => { value?: string | number; sub?: string };
}

interface RoleDashboardProps<Context> {
  source: Loadable<Context>;
  /** Those of the role that lie in the company's scope, in the role's order. */
  kpis: readonly Kpi<Context>[];
  seesPrices: boolean;
  /** Said when no figure is left. Empty for full access, which has no figures to set up. */
  empty: string;
  quickActions: OptionalItems<Action>;
}

/** A role's figures over the buttons of its usual forms. The screen around it gives the title. */
export function RoleDashboard<Context>({ source, kpis, seesPrices, empty, quickActions }: RoleDashboardProps<Context>) {
  const shown = kpis.filter(({ money }) => seesPrices || !money);
  const buttons = present(quickActions).map(({ label, run, icon }) => (
    <Button key={label} icon={icon} onClick={run}>
      {label}
    </Button>
  ));
  const cards = (context: Context) =>
    shown.length > 0 && (
      <KpiStrip>
        {shown.map(({ label, compute }) => {
          const { value, sub } = compute(context);
          return <KpiCard key={label[0]} label={lang(...label)} value={value} caption={sub} />;
        })}
      </KpiStrip>
    );
  return (
    <>
      {shown.length > 0 || !empty ? <Loaded resource={source}>{cards}</Loaded> : <Notice>{empty}</Notice>}
      {buttons.length > 0 && <Row>{buttons}</Row>}
    </>
  );
}
