import { type Signal, useSignal } from '@preact/signals';
import { Eye, LogOut, type LucideIcon, Moon, Sun } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { Avatar } from '#ui/display/avatar.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { type OptionalItems, present } from '#ui/present.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { isDesktopLayout } from '#ui/theme/phone-layout.ts';
import { askAndLeave } from '../links/leaving.ts';
import { LanguageToggle } from '../public/language-toggle.tsx';
import { applyTweaks, theme } from '../top-bar/appearance.ts';
import './portal-frame.css';

interface PortalFrameProps {
  /** Whose portal it is. */
  name: string;
  photoUrl?: string | undefined;
  /** Under the name: the company, and what the person is there. */
  caption: string;
  /** A `StaffViewBanner`, while staff look at the person's portal. */
  banner?: ComponentChildren;
  /** Further controls in the header, such as a bell or a switch of company. */
  actions?: ComponentChildren;
  onSignOut: () => unknown;
  ids?: { name?: string; caption?: string; main?: string };
  children: ComponentChildren;
}

function ThemeToggle() {
  const isDark = theme.value === 'dark';
  return (
    <IconButton
      icon={isDark ? Sun : Moon}
      label={isDark ? lang('Light theme', 'Mandhari meupe') : lang('Dark theme', 'Mandhari meusi')}
      onClick={() => theme.choose(isDark ? 'light' : 'dark')}
    />
  );
}

/** What stands around every portal once its person is signed in. */
export function PortalFrame({ name, photoUrl, caption, banner, actions, onSignOut, ids, children }: PortalFrameProps) {
  useLayoutEffect(applyTweaks, []);
  return (
    <>
      {banner}
      <header class="portal-header">
        <Row class="portal-width" justify="between">
          <Row gap="medium" wrap={false}>
            <Avatar name={name} src={photoUrl} size="large" />
            <div>
              <h1 id={ids?.name}>{name}</h1>
              <div id={ids?.caption} class="muted">
                {caption}
              </div>
            </div>
          </Row>
          <Row gap="tight">
            {actions}
            <LanguageToggle />
            <ThemeToggle />
            <IconButton icon={LogOut} label={lang('Sign Out', 'Toka')} onClick={() => askAndLeave(onSignOut)} />
          </Row>
        </Row>
      </header>
      <main id={ids?.main} class="portal-width portal-main">
        {children}
      </main>
    </>
  );
}

export function StaffViewBanner({ action, children }: { action?: ComponentChildren; children: ComponentChildren }) {
  return (
    <aside class="portal-banner" data-tone="warning">
      <Eye size={16} aria-hidden="true" />
      <span>{children}</span>
      {action}
    </aside>
  );
}

interface PortalTab {
  id: string;
  label: string;
  icon: LucideIcon;
  count?: number;
  /** Drawn only while its tab is chosen, and afresh on every visit. */
  panel: ComponentChildren;
}

interface PortalTabsProps {
  label: string;
  tabs: OptionalItems<PortalTab>;
  /** For a portal whose panels or links lead to a tab. */
  chosen?: Signal<string>;
  /** What can be done from every tab. */
  action?: ComponentChildren;
}

export function PortalTabs({ label, tabs, chosen: given, action }: PortalTabsProps) {
  const own = useSignal('');
  const chosen = given ?? own;
  const offered = present(tabs);
  const shown = offered.find(({ id }) => id === chosen.value) ?? offered[0];
  if (!shown) return null;

  async function choose(id: string) {
    if (!(await mayLeaveForms())) return;
    chosen.value = id;
    scrollTo(0, 0);
  }

  return (
    <div class="portal-sections">
      <Stack class="portal-rail">
        {action}
        <Tabs
          label={label}
          vertical={isDesktopLayout.value}
          options={offered.map((tab) => ({ ...tab, value: tab.id }))}
          value={shown.id}
          onChange={choose}
        />
      </Stack>
      <Stack key={shown.id} id={`p-${shown.id}`}>
        {shown.panel}
      </Stack>
    </div>
  );
}
