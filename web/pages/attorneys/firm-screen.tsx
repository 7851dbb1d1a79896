/*
 * Wraps a section in the common screen and fills in what depends on the member's role: the primary
 * button, a strip of figures and a way back to the recent case file. The section id decides which
 * button and which figures apply, while the section itself hands in the loaded figures by key. A
 * figure shows only when the role's choice names it and the section supplied it.
 */
import { History } from 'lucide-preact';
import { type ComponentProps, Fragment } from 'preact';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { showSection } from '#core/page-navigation.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { asAction, mayOpen, roleView } from './access.ts';
import { recentFile } from './cases/recent-file.ts';
import { type Figures, FIRM_KPIS, type FirmKpi } from './figures/firm-kpis.ts';
import { openCase } from './open-case.ts';
import { primaryCta } from './roles/calls-to-action.ts';
import { kpisForTab } from './roles/kpi-choice.ts';

/**
 * A panel that is not on the page is passed over without an error. Focus goes to its first button
 * with preventScroll, since a plain focus would jump and cut the smooth scroll short.
 */
function reveal(id: string): void {
  const panel = document.getElementById(id);
  panel?.scrollIntoView({ behavior: 'smooth', block: 'nearest' });
  panel?.querySelector('button')?.focus({ preventScroll: true });
}

/**
 * A card that reveals a panel does so even if it also has a place to go. Otherwise it can be
 * tapped only when it leads to another section that the member may open: a card leading to matters
 * is inert on matters itself.
 */
function tapOf({ go, reveals }: FirmKpi, section: string) {
  if (reveals) return () => reveal(reveals);
  return go && go[0] !== section && mayOpen(go[0]) ? () => showSection(...go) : undefined;
}

/**
 * Keys without a supplied figure fall out here through the empty array, so the count below covers
 * only cards that will be drawn.
 */
function KpiCards({ section, figures }: { section: string; figures: Figures }) {
  const kpis = kpisForTab(roleView.value, section).flatMap((key) => {
    const figure = figures[key];
    return figure ? [{ ...FIRM_KPIS[key], figure }] : [];
  });
  if (kpis.length === 0) return null;
  // One card alone is as wide as one of two.
  const Frame = kpis.length === 1 ? Grid : Fragment;
  // The English label serves as the key of a card, so two figures of one tab must not share it.
  return (
    <div class={section === 'dashboard' ? 'vxmh-repeat' : undefined}>
      <Frame>
        <KpiStrip compact={section !== 'dashboard'}>
          {kpis.map((kpi) => (
            <LoadedKpi
              key={kpi.label[0]}
              label={lang(...kpi.label)}
              icon={kpi.icon}
              tone={kpi.tone ?? 'info'}
              resource={kpi.figure}
              figures={({ count, note }) => ({ value: formatNumber(count), caption: note })}
              onClick={tapOf(kpi, section)}
            />
          ))}
        </KpiStrip>
      </Frame>
    </div>
  );
}

/**
 * Without a recent file, or with one that has no matterId, the menu gets undefined in this place.
 * A case without a number is named by its title.
 */
function continueFile(): Action | undefined {
  const file = recentFile.value;
  if (!file?.matterId) return undefined;
  return {
    label: dotted(lang('Continue file', 'Endelea na faili'), file.matterNo || file.title, file.tabLabel),
    hint: dotted(file.title, file.matterNo, file.tabLabel),
    icon: History,
    // Reopens the file at the tab that was recorded, not at the overview.
    run: () => openCase(file.matterId, file.tab),
  };
}

/** A section with what the member's role puts on it: the primary button and the figures. */
export function FirmScreen({
  section,
  figures = {},
  children,
  moreActions = [],
  ...screen
}: ComponentProps<typeof Screen> & { section: string; figures?: Figures }) {
  // The caller's remaining props are spread last, so a mainAction passed by a section replaces the
  // one chosen for the role.
  const cta = primaryCta(roleView.value, section);
  return (
    <Screen mainAction={cta && asAction(cta)} moreActions={[continueFile(), ...moreActions]} {...screen}>
      <KpiCards section={section} figures={figures} />
      {children}
    </Screen>
  );
}
