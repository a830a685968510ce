import { lazy } from 'react';

// Loaded when a screen first shows them; a Suspense boundary stands around every screen.
export const ProjectAuditUI = lazy(() => import('./ProjectAuditUI.tsx'));
export const PlanningUI = lazy(() => import('./PlanningUI.tsx'));
export const ProjectDocuments = lazy(async () => ({
  default: (await import('./Documents.tsx')).ProjectDocuments,
}));
export const DocumentPage = lazy(async () => ({ default: (await import('./Documents.tsx')).DocumentPage }));
