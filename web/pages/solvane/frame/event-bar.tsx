/*
 * Draws the bar with the event picker, the tab search and the menu of create forms. A picked event
 * is selected only after open forms may be left.
 */
import { Plus } from 'lucide-preact';
import { useReducer } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { SearchMenu } from '#widgets/search-menu.tsx';
import { eventList, selectedEventId, selectEvent } from '../event-data.ts';
import { createGroups } from './page-actions.ts';
import { TabSearch } from './tab-search.tsx';
import './frame.css';

/**
 * Passed to the menu as a function, so the labels can be built in the language of the moment.
 */
const formGroups = () =>
  createGroups().map(({ head, items }) => ({
    head,
    entries: items.map(({ key, label, icon }) => ({ label, icon, run: () => runPageAction(key) })),
  }));

export function EventBar() {
  const events = eventList.data ?? [];
  // The count is not read anywhere; raising it only forces a redraw. After a refusal
  // `selectedEventId` has not changed, so nothing else would reset the picker.
  const [, drawAgain] = useReducer((times: number) => times + 1, 0);

  async function choose(eventId: string) {
    if (await mayLeaveForms()) selectEvent(eventId);
    // The box goes back to the event that stays.
    else drawAgain(undefined);
  }

  // Also covers the time before the list has loaded, when `events` falls back to an empty array.
  if (events.length === 0) return null;
  return (
    <div id="eventBar" class="event-bar">
      <FilterSelect
        id="eventSelect"
        label={lang('Event', 'Tukio')}
        options={events.map(({ id, title }) => ({ value: id, label: title }))}
        value={selectedEventId.value}
        onChange={choose}
      />
      <TabSearch />
      <SearchMenu
        id="eventNewMenu"
        label={lang('New', 'Ongeza')}
        icon={Plus}
        shrinks
        groups={formGroups}
        placeholder={lang('Search forms…', 'Tafuta fomu…')}
        noMatch={lang('No matching form', 'Hakuna fomu inayolingana')}
      />
    </div>
  );
}
