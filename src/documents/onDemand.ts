import { onDemand } from '../core/ui/onDemand.tsx';

export const ProjectAuditUI = onDemand(async () => (await import('./audit/ProjectAuditUI.tsx')).default);
export const PlanningUI = onDemand(async () => (await import('./planning/PlanningUI.tsx')).default);
export const ProjectDocuments = onDemand(async () => (await import('./Documents.tsx')).ProjectDocuments);
export const DocumentPage = onDemand(async () => (await import('./Documents.tsx')).DocumentPage);
