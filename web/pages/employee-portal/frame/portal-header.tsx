/*
 * Renders the portal's header: photo, name, role line, and buttons for the apps, language, theme
 * and signing out. It also exports the banner shown above a portal that HR is viewing. Both work
 * before and after the profile loads or in view-as mode by checking two things: whether me is set,
 * and whether this tab holds a view-as token. Leaving a view-as tab forgets the token first and
 * then goes to the employee list in HR.
 */
import { Eye, LayoutGrid, LogOut, Moon, Sun } from 'lucide-preact';
import type { SelfProfile } from '#contract/hr-payroll/self-service.ts';
import { builtPages } from '#core/deployment.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { appLandingPage } from '#core/session/access.ts';
import { pageAddress } from '#core/session/page-address.ts';
import { logout } from '#core/session/sign-out.ts';
import { LanguageToggle } from '#shell/public/language-toggle.tsx';
import { theme } from '#shell/top-bar/appearance.ts';
import { Avatar } from '#ui/avatar.tsx';
import { Button, IconButton, LinkButton } from '#ui/button.tsx';
import { Row } from '#ui/layout.tsx';
import { forgetViewAsToken, isEmbedded, viewAsToken } from '../session/arrival.ts';
import { employerOf, isReadOnly, type PanelProps } from '../session/portal-data.ts';

/**
 * Delay in milliseconds between asking the tab to close and falling back to navigation.
 */
const CLOSING_MS = 120;

/**
 * Loads the HR page in this same tab, on its employees tab.
 */
const backToHr = () => location.assign(moduleLink('hr-payroll', { tab: 'employees' }));

function exitView(): void {
  forgetViewAsToken();
  // Browsers ignore close() on most tabs that no script opened. In that case the page lives on and
  // the timer takes it to HR; otherwise the timer ends with the tab.
  close();
  // A tab that the person opened by hand may not close itself.
  setTimeout(backToHr, CLOSING_MS);
}

/** In a view-as tab only the view ends: HR stays signed in. */
function epLogout() {
  if (!viewAsToken) return logout();
  // Must come before the navigation, so that the token is gone by the time this tab loads another
  // page.
  forgetViewAsToken();
  return backToHr();
}

function MyAppsLink() {
  const landing = appLandingPage();
  // For example, '/employee-portal/' becomes '/teamwork/', while '/sales/' stays as it is. Without
  // this, someone whose landing page is the portal would get a link to the page they are on.
  const target = landing.startsWith('/employee-portal/') ? '/teamwork/' : landing;
  // A framed portal leaves the way back to its host page, and a view-as tab has its own exit. The
  // last test hides the link when this deployment was built without the target page.
  if (isEmbedded || viewAsToken || !builtPages.includes(target)) return null;
  return (
    <LinkButton id="epBackToApp" variant="ghost" icon={LayoutGrid} href={pageAddress(target)}>
      {lang('My apps', 'Programu zangu')}
    </LinkButton>
  );
}

export function ViewAsBanner({ me }: PanelProps) {
  const name = me.employee.fullName || lang('this employee', 'mfanyakazi huyu');
  return (
    <aside class="view-as-banner" data-tone="warning">
      <Eye size={16} aria-hidden="true" />
      <span>
        {lang(
          `Viewing ${name}’s portal — read-only view, expires shortly.`,
          `Unaangalia portal ya ${name} — kusoma tu, muda utaisha punde.`,
        )}
      </span>
      <Button size="small" onClick={exitView}>
        {lang('Exit view', 'Acha kuangalia')}
      </Button>
    </aside>
  );
}

/**
 * Joins the employer's name and the role, and the role tells a viewer apart from the employee.
 */
function roleLine(me: SelfProfile): string {
  const role = isReadOnly(me) ? lang('Employee (viewing)', 'Mfanyakazi (unaangalia)') : lang('Employee', 'Mfanyakazi');
  return dotted(employerOf(me).companyName, role);
}

export function PortalHeader({ me }: { me: SelfProfile | undefined }) {
  // Covers both a profile that has not loaded and one whose full name is empty, so the heading and
  // the avatar have a name to work with.
  const name = me?.employee.fullName || 'Vexla Business';
  // The button shows the theme it switches to, not the current one: in the dark theme it has the
  // sun icon and chooses 'light'.
  const isDark = theme.value === 'dark';
  return (
    <header class="portal-header">
      <Row class="portal-width" justify="between">
        <Row gap="medium" wrap={false}>
          <Avatar name={name} src={me?.employee.photoUrl} size="large" />
          <div>
            <h1 id="epName">{name}</h1>
            <div id="epRole" class="muted">
              {me ? roleLine(me) : lang('Employee portal', 'Portal ya mfanyakazi')}
            </div>
          </div>
        </Row>
        <Row gap="tight">
          <MyAppsLink />
          <LanguageToggle />
          <IconButton
            icon={isDark ? Sun : Moon}
            label={isDark ? lang('Light theme', 'Mandhari meupe') : lang('Dark theme', 'Mandhari meusi')}
            onClick={() => theme.choose(isDark ? 'light' : 'dark')}
          />
          <IconButton icon={LogOut} label={lang('Sign Out', 'Toka')} onClick={epLogout} />
        </Row>
      </Row>
    </header>
  );
}
