/*
 * Wraps the employee portal in the shared portal frame and decides what its head shows: the name,
 * the caption, the read-only banner and the link back to the apps. Two separate tests steer it.
 * The view-as token, read once when the tab loads, decides how leaving works and whether the link
 * shows, while isReadOnly on the loaded profile decides the banner and the caption.
 */
import { LayoutGrid } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import type { SelfProfile } from '#contract/hr-payroll/self-service.ts';
import { builtPages } from '#core/deployment.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { appLandingPage, hasAppAccess } from '#core/session/landing/access.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { actor } from '#core/session/session-store.ts';
import { isInstalledAppShell } from '#core/surface/surface.ts';
import { employerOf, isReadOnly, type PanelProps } from '#features/hr/self-service/portal-data.ts';
import { askAndGoTo } from '#shell/links/leaving.ts';
import { sendAndLogout } from '#shell/links/sign-out.ts';
import { PortalFrame, StaffViewBanner } from '#shell/portal/portal-frame.tsx';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { isEmbedded, viewAs, viewAsToken } from '../session/arrival.ts';

/**
 * How long exitView gives the tab to close before it navigates instead.
 */
const CLOSING_MS = 120;

const backToHr = () => askAndGoTo(moduleLink('hr-payroll', { tab: 'employees' }));

/**
 * The token is forgotten first, because nothing after close() is sure to run.
 */
function exitView(): void {
  viewAs.forget();
  // An installed app shows the portal in its only window.
  if (isInstalledAppShell()) return void backToHr();
  // If the tab does close, the timer below goes with it, so the HR page opens here only when
  // closing had no effect.
  close();
  // A tab that the person opened by hand may not close itself.
  setTimeout(backToHr, CLOSING_MS);
}

/** In a view-as tab only the view ends: HR stays signed in. */
function epLogout() {
  if (!viewAsToken) return sendAndLogout();
  // Only the stored token goes. The constant viewAsToken keeps its value until the page is left,
  // so the navigation that follows is part of ending the view.
  viewAs.forget();
  return backToHr();
}

function MyAppsLink() {
  const landing = appLandingPage();
  // A landing page inside the portal would link back to where the person already is, so Teamwork
  // takes its place. Any other landing page, say '/sales/', is kept and skips the access test
  // below, which concerns Teamwork alone.
  const target = landing.startsWith('/employee-portal/') ? '/teamwork/' : landing;
  // Whoever was dismissed has no app to go to.
  const isClosed = target === '/teamwork/' && !hasAppAccess('teamwork');
  if (isEmbedded || viewAsToken || isClosed || !builtPages.includes(target)) return null;
  return (
    <LinkButton id="epBackToApp" variant="ghost" icon={LayoutGrid} href={pageAddress(target)}>
      {lang('My apps', 'Programu zangu')}
    </LinkButton>
  );
}

function ViewAsBanner({ me }: PanelProps) {
  const name = me.employee.fullName || lang('this employee', 'mfanyakazi huyu');
  const exit = (
    <Button size="small" onClick={exitView}>
      {lang('Exit view', 'Acha kuangalia')}
    </Button>
  );
  return (
    <StaffViewBanner action={exit}>
      {lang(
        `Viewing ${name}’s portal — read-only view, expires shortly.`,
        `Unaangalia portal ya ${name} — kusoma tu, muda utaisha punde.`,
      )}
    </StaffViewBanner>
  );
}

function roleLine(me: SelfProfile): string {
  const role = isReadOnly(me) ? lang('Employee (viewing)', 'Mfanyakazi (unaangalia)') : WORDS.employee();
  return dotted(employerOf(me).companyName, role);
}

/** A record may lack its name. In a view-as tab the signed-in member is HR, and not the person shown. */
function shownName(me: SelfProfile | undefined): string {
  // Without a profile this is undefined, so the fixed name shows while loading even if the email
  // is already known.
  const email = me && !viewAsToken && actor.value?.email;
  return me?.employee.fullName || email || 'Vexla Business';
}

/**
 * With me undefined the frame still renders, with a general caption and no banner, and its main
 * area carries the id epGate in place of epMain.
 */
export function EmployeeFrame({ me, children }: { me: SelfProfile | undefined; children: ComponentChildren }) {
  return (
    <PortalFrame
      name={shownName(me)}
      photoUrl={me?.employee.photoUrl}
      caption={me ? roleLine(me) : lang('Employee portal', 'Portal ya mfanyakazi')}
      banner={me && isReadOnly(me) && <ViewAsBanner me={me} />}
      actions={<MyAppsLink />}
      onSignOut={epLogout}
      ids={{ name: 'epName', caption: 'epRole', main: me ? 'epMain' : 'epGate' }}
    >
      {children}
    </PortalFrame>
  );
}
