/*
 * Renders an empty screen with a fixed title.
 */
import { Screen } from '#ui/screen.tsx';

export function View() {
  return <Screen title="A section with code of its own" />;
}
