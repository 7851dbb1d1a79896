import { activeMode } from '../current-page.ts';
import { homeCode, shownHome } from './home-code.ts';

/** Should the home's code not arrive, the section under it shows whole, as on a wide screen. */
export function PhoneHomeSlot() {
  if (!homeCode.value || !shownHome.value) return null;
  const { Screen, figures, AppTiles } = homeCode.value;
  return <Screen key={activeMode.value?.id} home={shownHome.value} figures={figures} AppTiles={AppTiles} />;
}
