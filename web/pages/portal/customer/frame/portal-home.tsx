/*
 * Draws the signed-in portal's main page: the frame with its header actions, the choice of modes
 * and the panel of the open mode. The frame shows at once, while the greeting and panel wait for
 * access, which also sets openMode. Changing openMode swaps the panel, and that makes ModePanel
 * enter the new mode. Push registration, a scanned document and the published names are started
 * beside this and do not hold up the page.
 */
import { useEffect } from 'preact/hooks';
import type { ModeKey } from '#contract/customer-portal/session-requests.ts';
import { lang } from '#core/language.ts';
import { useResource } from '#core/requests/resource.ts';
import { askAndGoTo } from '#shell/links/leaving.ts';
import { whenIdle } from '#shell/on-demand.ts';
import { PortalFrame, StaffViewBanner } from '#shell/portal/portal-frame.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { Row } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { showMode } from '../invoices/accounting-tabs.ts';
import { Bell } from '../notices/bell.tsx';
import { registerPortalPush } from '../notices/push.ts';
import { isStaffView, signOut, takeScannedDocument, visit } from '../session/visit.ts';
import { CompanySwitch } from './company-switch.tsx';
import { access, enterMode, MODES, openMode } from './modes.ts';
import './portal-home.css';

const CLOSING_MS = 150;

/**
 * Browsers let a script close only certain windows, mainly those a script opened. If this one
 * closes, the timer goes with it; if it is still open after 150 ms, the staff member is taken to
 * the attorneys page instead.
 */
function exitStaffView(): void {
  close();
  setTimeout(() => askAndGoTo('/attorneys/'), CLOSING_MS);
}

function StaffBanner() {
  const name = visit.value.counterpartyName || lang('the client', 'mteja');
  return (
    <StaffViewBanner
      action={
        <Button size="small" onClick={exitStaffView}>
          {lang('Exit', 'Funga')}
        </Button>
      }
    >
      <strong>{lang('Staff view: ', 'Mwonekano wa mfanyakazi: ')}</strong>
      {lang(
        `you are signed in as ${name} without their OTP. Every open is recorded in the firm's audit log.`,
        `umeingia kama ${name} bila OTP yake. Kila ufunguzi unaandikwa kwenye kumbukumbu za kampuni.`,
      )}
    </StaffViewBanner>
  );
}

function ModePanel({ mode }: { mode: ModeKey }) {
  // The callback keeps the mode of the first draw, so View gives this component the mode as its
  // key. A new mode then mounts a new ModePanel, which asks for its own hand-over.
  const panel = useResource(() => enterMode(mode));
  return (
    <Loaded resource={panel} failed={lang('Could not open this mode.', 'Imeshindwa kufungua sehemu hii.')}>
      {({ View: Panel }) => <Panel />}
    </Loaded>
  );
}

/**
 * On a phone, three modes still show as a strip and four become a select.
 */
const MODES_IN_SIGHT = 3;

/** On a phone, a strip of seven would push the records off the first screen. */
function ModeChoice({ offered }: { offered: ModeKey[] }) {
  // Shared by both controls, so they cannot differ in options or behaviour. A label sent with the
  // capabilities wins over the built-in one, also when the built-in one would be translated.
  const choice = {
    options: offered.map((mode) => ({
      value: mode,
      label: access.data?.modes?.find(({ key }) => key === mode)?.label || MODES[mode].label(),
      icon: MODES[mode].icon,
    })),
    value: openMode.value,
    // The mode changes only after the person agrees to leave unsaved forms; otherwise the value
    // stays and the control keeps showing the open mode.
    onChange: async (mode: ModeKey) => (await mayLeaveForms()) && showMode(mode),
  };
  const label = lang('Modes', 'Sehemu');
  return isPhoneLayout.value && offered.length > MODES_IN_SIGHT ? (
    <SelectField aria-label={label} {...choice} />
  ) : (
    <Segmented label={label} {...choice} />
  );
}

async function openScannedDocument(): Promise<void> {
  const { documentType, documentId } = takeScannedDocument();
  // A visit without a scanned document ends here, before the code for opening documents is
  // fetched. Other document types are ignored as well.
  if (!documentId || (documentType !== 'invoice' && documentType !== 'receipt')) return;
  // forDialog can come back with nothing, in which case no document is opened.
  await (await forDialog(import('../invoices/open-document.ts')))?.openDocument(documentType, documentId);
}

/** For the phone shell and the console. Our own code imports them. */
async function publishNames(): Promise<void> {
  // Waits for an idle moment so that this import does not compete with the first drawing. The
  // module's exports then become global names.
  await whenIdle();
  Object.assign(globalThis, await import('../published.ts'));
}

export function View() {
  useEffect(() => {
    // Started once, when the page mounts. With allSettled, a failure in one task neither stops the
    // others nor surfaces as an unhandled rejection.
    void Promise.allSettled([registerPortalPush(), openScannedDocument(), publishNames()]);
  }, []);
  // The greeting uses this text up to the first space, so an email address is shown whole.
  const name = visit.value.counterpartyName || visit.value.email || lang('Customer', 'Mteja');
  const memberships = access.data?.memberships ?? [];
  // Falls back to the first membership when none is marked current, and to undefined when there
  // are none or access has not loaded; the caption is then the general portal title.
  const provider = (memberships.find(({ current }) => current) ?? memberships[0])?.businessName;
  return (
    <PortalFrame
      name={name}
      caption={provider || lang('Customer Portal', 'Portal ya Mteja')}
      banner={isStaffView() && <StaffBanner />}
      actions={
        <>
          <CompanySwitch />
          <Bell />
        </>
      }
      onSignOut={signOut}
    >
      <Loaded resource={access}>
        {({ offered }) => (
          <>
            <Row class="portal-modes" justify="between">
              <h2>{`${lang('Hello', 'Habari')}, ${name.split(' ')[0]} 👋`}</h2>
              {offered.length > 1 && <ModeChoice offered={offered} />}
            </Row>
            <ModePanel key={openMode.value} mode={openMode.value} />
          </>
        )}
      </Loaded>
    </PortalFrame>
  );
}
