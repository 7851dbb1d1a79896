export { VexlaAccounting } from '#features/financial-data/published.tsx';
export { exportCurrentTabCSV } from './import-export/tab-csv.ts';
