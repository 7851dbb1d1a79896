/*
 * Draws the bar that switches the farming mode and offers the forms of the active one. The mode
 * lists action names, and formGroups looks these up among the page's current actions to build the
 * menu. The menu appears only for someone who may work and when no phone home is present.
 */
import { Plus } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { activeMode, pageActions } from '#shell/current-page.ts';
import { runSafely } from '#shell/links/page-actions.ts';
import { hasHome } from '#shell/phone/home-code.ts';
import { chooseMode } from '#shell/sections/section-navigation.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { type MenuGroup, SearchMenu } from '#widgets/search-menu.tsx';
import { hasNoRole, mayWork, roleRefusal } from '../oversight/rights.ts';
import { farmStore } from '../store/farm-store.ts';
import { FARMING_MODES } from './farming-mode.ts';

/**
 * A name with no registered action is skipped, and a group left with no entries is dropped. A
 * group that names three actions of which one is registered therefore shows one entry. When no
 * mode is active, the menu is empty.
 */
function formGroups(): MenuGroup[] {
  const { newMenu = [] } = FARMING_MODES.find(({ id }) => id === activeMode.value?.id) ?? {};
  const groups = newMenu.map(({ head, actions }) => ({
    head: head(),
    entries: actions
      .flatMap((name) => pageActions.value.get(name) ?? [])
      .map(({ label, icon, run }) => ({ label: label(), icon, run: () => runSafely(run) })),
  }));
  return groups.filter(({ entries }) => entries.length > 0);
}

/**
 * Waits for the farm data, so that the refusal doesn't appear while the store is still empty.
 */
export function RoleNotice() {
  return farmStore.data && hasNoRole() ? <Notice>{roleRefusal()}</Notice> : null;
}

/** Above every section: the two modes, and every form of the one that is on, unless a phone's home lists them. */
export function FarmingBar() {
  return (
    <Row justify="between" wrap={false}>
      <Segmented
        label={lang('Farming mode', 'Hali ya kilimo')}
        options={FARMING_MODES.map(({ id, label }) => ({ value: id, label: label() }))}
        value={activeMode.value?.id ?? ''}
        onChange={(id) => void chooseMode(id)}
      />
      {mayWork() && !hasHome.value && (
        <SearchMenu
          id="cfNewDd"
          label={lang('New', 'Mpya')}
          icon={Plus}
          shrinks
          groups={formGroups}
          placeholder={lang('Search forms...', 'Tafuta fomu...')}
          noMatch={lang('No matching forms found.', 'Hakuna fomu inayolingana.')}
        />
      )}
    </Row>
  );
}
