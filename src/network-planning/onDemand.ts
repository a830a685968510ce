import { onDemand } from '../core/ui/onDemand.tsx';

export const NetworkPlanning = onDemand(
  async () => (await import('./NetworkPlanningRoutes.tsx')).NetworkPlanningRoutes,
);
