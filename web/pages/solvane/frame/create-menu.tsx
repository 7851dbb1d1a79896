/*
 * Offers the create forms of the page in a popover with a search box. `Entries` filters the groups
 * as one types and passes the chosen key up to `CreateMenu`, which runs the page action of that
 * name. The typed text lives in `Entries`, which exists only while the popover is open, so each
 * opening starts with an empty search.
 */
import { useRef, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { Button } from '#ui/button.tsx';
import { Popover } from '#ui/overlay/popover.tsx';
import { SearchBox } from '#ui/search-box.tsx';
import { createGroups } from './page-actions.ts';

function Entries({ onChoose }: { onChoose: (key: string) => void }) {
  const [typed, setTyped] = useState('');
  const query = typed.trim().toLowerCase();
  // A label is tested together with its group's heading, so in English "money" keeps the whole
  // Money group. An empty query matches everything, and groups left without items are dropped.
  const groups = createGroups()
    .map(({ head, items }) => ({
      head,
      items: items.filter(({ label }) => `${head} ${label}`.toLowerCase().includes(query)),
    }))
    .filter(({ items }) => items.length > 0);
  return (
    <div class="create-menu">
      <SearchBox value={typed} onInput={setTyped} placeholder={lang('Search forms…', 'Tafuta fomu…')} />
      {groups.map(({ head, items }) => (
        <div key={head} role="group" aria-label={head}>
          <h3>{head}</h3>
          {items.map(({ key, label, icon }) => (
            <Button key={key} variant="ghost" size="small" icon={icon} onClick={() => onChoose(key)}>
              {label}
            </Button>
          ))}
        </div>
      ))}
      {groups.length === 0 && <p class="muted">{lang('No matching form', 'Hakuna fomu inayolingana')}</p>}
    </div>
  );
}

/** Every form of the page, from any tab. */
export function CreateMenu() {
  const anchor = useRef<HTMLDivElement>(null);
  const [isOpen, setOpen] = useState(false);

  function choose(key: string) {
    // Closes first, so that the popover does not stay open over the form.
    setOpen(false);
    runPageAction(key);
  }

  return (
    <div ref={anchor}>
      <Button aria-haspopup="true" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {lang('+ New', '+ Ongeza')}
      </Button>
      {isOpen && (
        <Popover anchor={anchor} align="end" onClose={() => setOpen(false)}>
          <Entries onChoose={choose} />
        </Popover>
      )}
    </div>
  );
}
