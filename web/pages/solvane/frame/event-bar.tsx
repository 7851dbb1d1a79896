import { lang } from '#core/language.ts';
import { FilterSelect } from '#ui/filter-select.tsx';
import { eventList, selectedEventId, selectEvent } from '../event-data.ts';
import { CreateMenu } from './create-menu.tsx';
import { TabSearch } from './tab-search.tsx';
import './frame.css';

export function EventBar() {
  const events = eventList.data ?? [];
  if (events.length === 0) return null;
  return (
    <div id="eventBar" class="event-bar">
      <FilterSelect
        id="eventSelect"
        label={lang('Event', 'Tukio')}
        options={events.map(({ id, title }) => ({ value: id, label: title }))}
        value={selectedEventId.value}
        onChange={selectEvent}
      />
      <TabSearch />
      <CreateMenu />
    </div>
  );
}
