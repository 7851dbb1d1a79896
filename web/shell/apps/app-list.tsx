/*
 * Renders the member's apps as a grouped navigation list, narrowed by a query. The apps are read
 * from memberApps, filtered by name or group, split under headings and drawn as one row each, with
 * the star beside the link rather than inside it.
 */
import { ExternalLink } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { classNames } from '#ui/class-names.ts';
import { hasSectionRail } from '../current-page.ts';
import { IconTile } from '../icon-tile.tsx';
import { appLabel, groupLabel } from './app-catalogue.ts';
import { groupApps, matchesApp, type MemberApp, ownsPath } from './app-rules.ts';
import { DefaultStar } from './default-star.tsx';
import { appLink, countAppClick, memberApps } from './member-apps.ts';
import { moduleLook } from './module-icons.ts';

function AppRow({ app }: { app: MemberApp }) {
  // Only the path is compared. An entry whose href has a query, such as /teamwork/?mode=projects,
  // is therefore not marked; on that page the row for /teamwork/ is.
  const isCurrent = ownsPath(app, location.pathname);
  return (
    <li class="nav-row">
      <a
        {...appLink(app)}
        class={classNames('nav-item nav-app', isCurrent && 'active')}
        aria-current={isCurrent ? 'page' : undefined}
        onClick={() => countAppClick(app)}
      >
        <IconTile {...moduleLook(app.appKey)} />
        <span class="nav-label truncate">{appLabel(app)}</span>
        {isCurrent && hasSectionRail.value && <small>{lang('Current', 'Uko hapa')}</small>}
        {app.external && <ExternalLink size={14} aria-hidden="true" />}
      </a>
      <DefaultStar app={app} />
    </li>
  );
}

/**
 * An empty query is part of every text, so it lets all apps through.
 */
export function matchingApps(query: string): MemberApp[] {
  return memberApps.value.filter((app) => matchesApp(app, query));
}

/** The member's apps under their group headings. */
export function AppList({ query = '' }: { query?: string }) {
  // A group without apps is never returned, so an empty array means that no app is left to show.
  const groups = groupApps(matchingApps(query));
  if (groups.length === 0) return <p class="nav-heading">{lang('No matches', 'Hakuna kinacholingana')}</p>;
  return (
    <>
      {groups.map(({ group, apps }) => (
        <div key={group} class="nav-group">
          <p class="nav-heading">{groupLabel(group)}</p>
          <ul class="nav-list plain-list">
            {apps.map((app) => (
              <AppRow key={app.appKey} app={app} />
            ))}
          </ul>
        </div>
      ))}
    </>
  );
}
