/*
 * Opens a small dialog with rows for the settings, a new folder and the person's own entries. It
 * goes through `openSheet`, so Back knows of it and the end of the session closes it. The settings
 * row needs no closing call, because `goToTab` dismisses the open sheets by itself.
 */
import { FolderPlus, Settings } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { currentMailbox } from '../accounts/mailboxes.ts';
import { createFolderLabel, openCreateFolderSheet } from '../inbox/folder-sheets.tsx';
import { isOrgAdmin } from '../services/hosting.ts';
import { me } from '../session/mail-session.ts';
import { PersonalRows } from '../settings/personal-rows.tsx';
import { goToTab } from './navigation.ts';
import { openSheet } from './sheets.ts';
import { fanOpen } from './view-state.ts';

/** "More" for the administrator, and the personal menu of everyone else. */
export function openMoreSheet(): Promise<void> {
  // Opening a sheet does not shut the folder fan, as a change of tab does, so it is shut here.
  fanOpen.value = false;
  const user = me.value?.user;
  return openSheet((close) => {
    // Closes this sheet first, since `openSheet` only adds to the open ones and would leave this
    // one beneath the folder sheet.
    function createFolder() {
      close();
      return openCreateFolderSheet();
    }
    return (
      <Dialog
        size="small"
        title={isOrgAdmin() ? lang('More', 'Zaidi') : user?.name || WORDS.settings()}
        description={user?.email}
      >
        <ItemList>
          <Item title={WORDS.settings()} leading={<IconBox icon={Settings} />} onClick={() => goToTab('settings')} />
          {currentMailbox() && (
            <Item title={createFolderLabel()} leading={<IconBox icon={FolderPlus} />} onClick={createFolder} />
          )}
          <PersonalRows />
        </ItemList>
      </Dialog>
    );
  });
}
