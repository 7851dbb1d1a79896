import { careersSite, jobPage } from '#features/job-posting/careers-site.ts';

/** Links are relative, so that the site works on any host; only the short `/jobs/<slug>` lies outside its folder. */
const folder = () => (location.pathname.includes('/jobs/') ? `${careersSite()}/` : '');

export const boardLink = (query = '') => `${folder()}index.html${query}`;
export const jobLink = (slug: string | undefined) => folder() + jobPage(slug);
