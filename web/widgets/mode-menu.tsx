/*
 * Lists a page's modes in a search menu and gives each one a star that stores it as the mode to
 * open with. Choosing a mode and starring it are separate: what an entry does comes from `modes`,
 * while the star only writes `primary`.
 */
import { type LucideIcon, Star } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { TenantValue } from '#core/storage/tenant-storage.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { type MenuEntry, SearchMenu } from './search-menu.tsx';
import './mode-menu.css';

interface PrimaryStarProps {
  id: string;
  name: string;
  primary: TenantValue<string>;
}

function PrimaryStar({ id, name, primary }: PrimaryStarProps) {
  const isPrimary = primary.read() === id;
  // One stored id serves all the modes, so starring another takes the mark from the last. Pressing
  // the star of the mode that is already primary writes the same id again and does not clear it.
  function star() {
    primary.write(id);
    toast(lang(`${name} set as your primary mode.`, `${name} imewekwa kama hali kuu.`));
  }
  return (
    <>
      {isPrimary && <Badge tone="accent">{lang('Primary', 'Kuu')}</Badge>}
      <IconButton
        icon={Star}
        size="small"
        class="mode-star"
        label={lang(`Set ${name} as primary mode`, `Weka ${name} kama hali kuu`)}
        aria-pressed={isPrimary}
        onClick={star}
      />
    </>
  );
}

interface ModeMenuProps {
  id: string;
  label: string;
  icon: LucideIcon;
  modes: () => (Omit<MenuEntry, 'aside'> & { id: string })[];
  /** The id of the mode on which the page opens. */
  primary: TenantValue<string>;
}

/** Changes a page's mode. The star says with which one it opens. */
export function ModeMenu({ modes, primary, ...look }: ModeMenuProps) {
  // A function, so that `modes` is asked anew whenever the menu asks for its groups. The id goes
  // to the star and is left out of the menu entry.
  const entries = () =>
    modes().map(({ id, ...entry }) => ({
      ...entry,
      aside: <PrimaryStar id={id} name={entry.label} primary={primary} />,
    }));
  return (
    <SearchMenu
      {...look}
      groups={() => [{ entries: entries() }]}
      placeholder={lang('Search modes…', 'Tafuta hali…')}
      noMatch={lang('No matching mode.', 'Hakuna hali inayolingana.')}
      hint={lang(
        'The star sets which mode opens by default next time.',
        'Nyota huweka hali itakayofunguliwa moja kwa moja ijayo.',
      )}
    />
  );
}
