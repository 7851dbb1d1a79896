/*
 * Shows an empty state that names the current mode as closed to the member's role, with a button
 * for each mode the role does read, leading to that mode's overview. A role that reads none sees
 * the message with no buttons under it.
 */
import { FolderLock } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { chooseSection } from '#shell/sections/section-navigation.ts';
import { Button } from '#ui/actions/button.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { readsMode } from '../register/records.ts';
import { currentMode, modeName, MODES } from './modes.ts';

/** Where a link leads to a mode that the member's role does not read. */
export function View() {
  const name = modeName(currentMode().id);
  return (
    <EmptyState
      icon={FolderLock}
      title={lang(`Your role has no access to ${name}.`, `Jukumu lako halina ruhusa ya ${name}.`)}
      action={
        <Row>
          {MODES.filter(({ id }) => readsMode(id)).map(({ id }) => (
            <Button key={id} onClick={() => chooseSection('overview', id)}>
              {lang(`Open ${modeName(id)}`, `Fungua ${modeName(id)}`)}
            </Button>
          ))}
        </Row>
      }
    />
  );
}
