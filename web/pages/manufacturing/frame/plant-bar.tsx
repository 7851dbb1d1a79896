import { LayoutList, MapPin, Plus } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { sectionTree } from '#shell/current-page.ts';
import { chooseSection } from '#shell/sections/section-navigation.ts';
import { listedSections } from '#shell/sections/section-tree.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { ModeMenu } from '#widgets/mode-menu.tsx';
import { type MenuGroup, SearchMenu } from '#widgets/search-menu.tsx';
import { mayOpen, openFlow } from '../forms/open-flow.ts';
import { currentLocation } from '../locations/locations.ts';
import { type PlantMode, plantMode, plantModes } from './plant-mode.ts';
import { isHeldToMode, selectMode } from './select-mode.ts';
import { starredMode } from './starting-mode.ts';
import './plant-bar.css';

const modeEntries = () =>
  plantModes.value
    .filter(({ visible }) => visible?.() !== false)
    .map((mode) => ({
      id: mode.id,
      label: mode.label(),
      icon: mode.icon,
      current: mode === plantMode.value,
      run: () => selectMode(mode.id),
    }));

function sectionGroups(): MenuGroup[] {
  const groups: MenuGroup[] = [{ entries: [] }];
  for (const { id, section, group } of listedSections(sectionTree.value)) {
    const head = group?.();
    if (head !== groups.at(-1)?.head) groups.push({ head, entries: [] });
    if (id !== 'overview')
      groups.at(-1)?.entries.push({ label: section.label(), icon: section.icon, run: () => chooseSection(id) });
  }
  return groups;
}

function formGroups({ newForms }: PlantMode): MenuGroup[] {
  return newForms.map(({ head, items }) => ({
    head: head(),
    entries: items
      .filter(({ flow }) => mayOpen(flow))
      .map(({ flow, label, icon }) => ({ label: label(), icon, run: () => openFlow(flow) })),
  }));
}

function LocationButton() {
  const place = currentLocation();
  const invitation = lang('Switch Location', 'Badilisha Eneo');
  if (!place && isPhoneLayout.value) {
    return (
      <IconButton
        id="locationBtn"
        size="small"
        variant="secondary"
        icon={MapPin}
        label={invitation}
        onClick={() => openFlow('switch-location')}
      />
    );
  }
  return (
    <Button
      id="locationBtn"
      size="small"
      icon={MapPin}
      class="plant-location"
      onClick={() => openFlow('switch-location')}
    >
      <span class="truncate">{place?.name ?? invitation}</span>
      {place && <Badge>{(place.kind || 'factory').slice(0, 3).toUpperCase()}</Badge>}
    </Button>
  );
}

/** Above every section: the mode and the location at the left, the two menus at the right. */
export function PlantBar() {
  const mode = plantMode.value;
  if (!mode) return null;
  return (
    <>
      <div class="plant-bar">
        {!isHeldToMode() && (
          <ModeMenu id="mfModeDd" label={mode.label()} icon={mode.icon} modes={modeEntries} primary={starredMode} />
        )}
        <LocationButton />
        {mode.Tools && <mode.Tools />}
        <div class="plant-bar-menus">
          <SearchMenu
            id="mfOpsDd"
            label={lang('Operations', 'Shughuli')}
            icon={LayoutList}
            shrinks
            groups={sectionGroups}
            placeholder={lang('Search sections...', 'Tafuta sehemu...')}
            noMatch={lang('No matching section.', 'Hakuna sehemu inayolingana.')}
            empty={lang('Nothing else to show yet.', 'Hakuna kingine cha kuonyesha bado.')}
          />
          <SearchMenu
            id="mfNewDd"
            label={lang('New', 'Mpya')}
            icon={Plus}
            shrinks
            groups={() => formGroups(mode)}
            placeholder={lang('Search forms...', 'Tafuta fomu...')}
            noMatch={lang('No matching form.', 'Hakuna fomu inayolingana.')}
          />
        </div>
      </div>
      {mode.Banner && <mode.Banner />}
    </>
  );
}
