/*
 * Mounts a page of editing dialogs and widgets whose edit requests are answered in the browser.
 * Importing Proposals already replaces window.fetch, and answerEdits() then wraps that
 * replacement, so a request passes the edit answers first, the proposal answers second and the
 * real fetch last.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { createRoot } from 'react-dom/client';
import { createBrowserRouter, RouterProvider } from 'react-router';
import '../src/core/ui/tokens.css';
import '../src/core/ui/look.css';
import { UnsavedChangesGuard } from '../src/editing/forms/UnsavedChangesGuard.tsx';
import { answerEdits } from './editing/answerEdits.ts';
import { CableEnds } from './editing/CableEnds.tsx';
import { CableMeters } from './editing/CableMeters.tsx';
import { Cassettes } from './editing/Cassettes.tsx';
import { PlanEdits } from './editing/PlanEdits.tsx';
import { PlanWidgets } from './editing/PlanWidgets.tsx';
import { Proposals } from './editing/Proposals.tsx';
import { useAppearance } from './useAppearance.ts';

/** The dialogs and widgets that change records, on records that live on this page: ?theme=dark&language=ru */
function Editing() {
  useAppearance();

  return (
    <UnsavedChangesGuard>
      <main className="v-content">
        <Cassettes />
        <CableMeters />
        <CableEnds />
        <PlanWidgets />
        <PlanEdits />
        <Proposals />
      </main>
    </UnsavedChangesGuard>
  );
}

// Has to run before the first render, or requests sent by the components would miss these answers.
answerEdits();
const root = document.getElementById('root');
/**
 * The '*' path matches every address, so the page shows wherever it is served.
 */
const router = createBrowserRouter([{ path: '*', Component: Editing }]);
const cache = new QueryClient();
if (root) {
  createRoot(root).render(
    <QueryClientProvider client={cache}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  );
}
