import { classNames } from '#ui/class-names.ts';
import { appLabel, type AppKey } from '../apps/app-catalogue.ts';
import { type MemberApp, ownsPath } from '../apps/app-rules.ts';
import { DefaultStar } from '../apps/default-star.tsx';
import { appLink, memberApps } from '../apps/member-apps.ts';
import { moduleLook } from '../apps/module-icons.ts';
import { IconTile } from '../icon-tile.tsx';
import './tile-grid.css';

/** The tiles keep their places whatever is used most, so that a thumb learns them. */
const tileOrder: AppKey[] = [
  'tra_vfd',
  'social_media',
  'ads_manager',
  'messaging',
  'teamwork',
  'filing_pro',
  'payments',
  'inventory',
  'microfinance',
  'manufacturing',
  'contract_farming',
  'tarvolt360',
  'attorneys',
  'hotel',
  'whmcs_connector',
  'web_hosting',
  'pos',
  'reporting',
  'ecommerce',
  'hr_payroll',
  'procurement',
  'solvane',
  'projects',
  'pos_app',
];

function AppTile({ app }: { app: MemberApp }) {
  return (
    <li>
      <a {...appLink(app)} class={classNames('tile', ownsPath(app, location.pathname) && 'active')}>
        <IconTile {...moduleLook(app.appKey)} size="large" />
        {appLabel(app)}
      </a>
      <DefaultStar app={app} />
    </li>
  );
}

/** The dashboard and accounting have no tile: they always stand in the tab bar. */
export function AppTiles() {
  return (
    <ul class="tile-grid plain-list">
      {tileOrder
        .flatMap((appKey) => memberApps.value.filter((app) => app.appKey === appKey))
        .map((app) => (
          <AppTile key={app.appKey} app={app} />
        ))}
    </ul>
  );
}
