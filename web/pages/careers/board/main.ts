/*
 * Listens for Back and Forward, then starts the board page.
 */
import { startCareersPage } from '../site/start-careers-page.tsx';
import { BoardPage } from './board-page.tsx';
import { followAddress } from './board-store.ts';

followAddress();
startCareersPage(BoardPage);
