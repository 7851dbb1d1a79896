export { openNewClientForm, openNewOrderModal, openPurgeDormantModal, showClient } from './frame/openers.ts';
