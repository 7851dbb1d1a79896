/** What stands around a page's content, and what the page does without until its data is shown. */
export { AppTiles } from '../phone/app-tiles.tsx';
export { SoloTabBar, TabBar } from '../phone/tab-bar.tsx';
export { offerSetupWizard } from '../pills/setup-wizard.ts';
export { publishShellNamespaces } from '../shell-namespaces.ts';
export { TopBar } from '../top-bar/top-bar.tsx';
export { Sidebar } from './sidebar.tsx';
