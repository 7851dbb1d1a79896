export { showSection as switchTab } from '#core/page-navigation.ts';
export {
  smOpenConnectProfileModal,
  smOpenManageClients,
  smOpenManageConnectionsModal,
  smOpenPublishModal,
  smViewPost,
} from './frame/openers.ts';
export { smSearchNavigateToInbox } from './frame/search-records.ts';
export { refreshData } from './frame/start-up.ts';
export { smSetActiveClient } from './social-data.ts';
