import { WORDS } from '#ui/common-words.ts';
import { FirmScreen } from '../firm-screen.tsx';

export function View() {
  return <FirmScreen section="dashboard" title={WORDS.dashboard()} />;
}
