// The shared styles come first, so that the style sheet of a screen can override them.
import './core/ui/tokens.css';
import './core/ui/look.css';
import './core/contracts/configureContracts.ts';
import './core/platform/androidPlugins.ts';
import { QueryClientProvider } from '@tanstack/react-query';
import { createRoot } from 'react-dom/client';
import { createBrowserRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { AppRoot } from './app/AppRoot.tsx';
import { CrashNotice } from './app/CrashNotice.tsx';
import { loadFurtherScreens, loadScreenOf } from './app/routes/furtherScreens.ts';
import { startSession } from './app/session/startSession.ts';
import { afterFirstScreen } from './app/startup/afterFirstScreen.ts';
import { createQueryCache } from './app/startup/createQueryCache.ts';
import { installModuleLoadGuard } from './app/startup/installModuleLoadGuard.ts';
import { registerServiceWorker } from './app/startup/registerServiceWorker.ts';
import { AppUpdate } from './app/update/AppUpdate.tsx';
import { applyStoredAppearance } from './core/platform/appearance.ts';
import { wait } from './core/platform/wait.ts';
import { UnsavedChangesGuard } from './editing/forms/UnsavedChangesGuard.tsx';
import { applyLanguageMode } from './translations/languageMode.ts';

applyStoredAppearance();
applyLanguageMode('auto');
installModuleLoadGuard();
const queryCache = createQueryCache();
const { keeper, firstCheck } = startSession(queryCache);
loadScreenOf(window.location.pathname);
const router = createBrowserRouter([
  {
    path: '*',
    element: (
      <UnsavedChangesGuard>
        <AppRoot keeper={keeper} />
        <AppUpdate />
      </UnsavedChangesGuard>
    ),
    errorElement: <CrashNotice />,
  },
]);

// Usually the signed-in user is known within a moment. A loading message until then would only flicker.
void Promise.race([firstCheck, wait(150)]).then(draw);
void afterFirstScreen(firstCheck).then(() => {
  registerServiceWorker();
  void loadFurtherScreens();
});

function draw(): void {
  const page = document.getElementById('root');
  if (!page) return;
  createRoot(page).render(
    <QueryClientProvider client={queryCache}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  );
}
