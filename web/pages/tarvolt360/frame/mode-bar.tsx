/*
 * Draws the bar above the sections: a menu of modes, a choice of location, and the NEW menu with
 * the current mode's forms. Both menus are given functions that work out their entries from the
 * current mode and from what the role may read or keep. The bar also drives the regular renewal of
 * the register's records while it is mounted, so the page relies on it for more than navigation.
 */
import { Plus } from 'lucide-preact';
import { FORM_KINDS } from '#contract/fleet/record-types.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { activeSection } from '#core/page-navigation.ts';
import { usePolling } from '#core/time/polling.ts';
import { chooseSection } from '#shell/sections/section-navigation.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { ModeMenu } from '#widgets/mode-menu.tsx';
import { type MenuGroup, SearchMenu } from '#widgets/search-menu.tsx';
import { label } from '../register/display.ts';
import { openForm } from '../register/openers.ts';
import { chooseLocation, currentLocationId, mayKeep, readsMode, renewRecords, rowsOf } from '../register/records.ts';
import { useAfterFirstReads } from '../register/use-after-first-reads.ts';
import { currentMode, MODE_LOOKS, MODES, primaryMode } from './modes.ts';
import './mode-bar.css';

const REFRESH_MS = 60_000;

const inWords = ([english, swahili]: readonly [string, string]) => lang(english, swahili);

/**
 * Lists the modes the role reads. `detail` passes the two names to `lang` in reverse order, so it
 * shows the name in the language that `label` does not.
 */
const modeEntries = () =>
  MODES.filter(({ id }) => readsMode(id)).map(({ id }) => ({
    id,
    label: inWords(MODE_LOOKS[id].name),
    detail: lang(MODE_LOOKS[id].name[1], MODE_LOOKS[id].name[0]),
    keywords: [...MODE_LOOKS[id].name, ...MODE_LOOKS[id].short].join(' '),
    icon: MODE_LOOKS[id].icon,
    current: id === currentMode().id,
    // Choosing the current mode stops at the comparison, so the member stays in the open section
    // instead of being sent to the overview.
    run: () => id === currentMode().id || chooseSection('overview', id),
  }));

function formGroups(): MenuGroup[] {
  const { creates } = currentMode();
  const all = creates.flatMap(({ forms }) => forms);
  // Looked up among all forms of the mode, before those the role may not keep are filtered out. If
  // the match is one of those, no entry is marked as current. A section that no form names falls
  // back to the first form.
  const highlighted = all.find(({ section }) => section === activeSection.value) ?? all[0];
  return creates.map(({ heading, forms }) => ({
    head: heading(),
    entries: forms
      .filter(({ kind }) => mayKeep(FORM_KINDS[kind]))
      .map((form) => ({
        label: form.label(),
        keywords: form.kind,
        icon: form.icon,
        current: form === highlighted,
        run: () => openForm(form.kind),
      })),
  }));
}

function LocationSwitch() {
  // Until the first reads are done the list is empty, and the choice offers just the entry for all
  // locations, whose value is the empty text. A row without a type is labelled as a location.
  const places = (useAfterFirstReads() ? rowsOf('location') : []).map(({ locationId, name, type = 'location' }) => ({
    value: locationId,
    label: dotted(name, label(type)),
  }));
  return (
    <>
      <FilterSelect<string>
        label={label('location')}
        value={currentLocationId.value}
        options={[{ value: '', label: lang('All offices / locations', 'Maeneo yote') }, ...places]}
        onChange={chooseLocation}
      />
      {mayKeep('location') && (
        <IconButton
          icon={Plus}
          size="small"
          class="fleet-add-location"
          label={lang('Add location', 'Ongeza eneo')}
          onClick={() => openForm('location')}
        />
      )}
    </>
  );
}

/** Above every section: the mode and the office at the left, the forms at the right. */
export function ModeBar() {
  const look = MODE_LOOKS[currentMode().id];
  // Ticks once a minute and does nothing while the browser is offline. `renewRecords` is given
  // half the interval, 30,000 ms.
  usePolling(() => navigator.onLine && renewRecords(REFRESH_MS / 2), REFRESH_MS);
  return (
    <div class="fleet-bar">
      <ModeMenu
        id="tvModeMenu"
        label={inWords(look.short)}
        icon={look.icon}
        modes={modeEntries}
        primary={primaryMode}
      />
      <LocationSwitch />
      {!/^(reports|settings)/.test(activeSection.value) && (
        <div class="fleet-bar-end">
          <SearchMenu
            id="tvNewMenu"
            label={lang('NEW', 'MPYA')}
            icon={Plus}
            shrinks
            groups={formGroups}
            placeholder={lang('Search forms…', 'Tafuta fomu…')}
            noMatch={lang('No matching forms found.', 'Hakuna fomu inayolingana.')}
          />
        </div>
      )}
    </div>
  );
}
