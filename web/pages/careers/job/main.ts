/*
 * Starts the careers page on import, with `JobPage` as its content.
 */
import { startCareersPage } from '../site/start-careers-page.tsx';
import { JobPage } from './job-page.tsx';

startCareersPage(JobPage);
