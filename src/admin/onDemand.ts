import { onDemand } from '../core/ui/onDemand.tsx';

// Loaded on demand, since only administrators open these screens.
export const PeriodReportScreen = onDemand(
  async () => (await import('./report/PeriodReportScreen.tsx')).PeriodReportScreen,
);
export const CloudStorageScreen = onDemand(
  async () => (await import('./cloud/CloudStorageScreen.tsx')).CloudStorageScreen,
);
export const ProjectTrashScreen = onDemand(
  async () => (await import('./trash/ProjectTrashScreen.tsx')).ProjectTrashScreen,
);
export const TrashListScreen = onDemand(
  async () => (await import('./trash/TrashListScreen.tsx')).TrashListScreen,
);
