import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { createRoot } from 'react-dom/client';
import { createBrowserRouter, RouterProvider } from 'react-router';
import '../src/core/ui/tokens.css';
import '../src/core/ui/look.css';
import { serverClient } from '../src/core/api/serverClient.ts';
import { deviceClock } from '../src/core/platform/clock.ts';
import { UnsavedChangesGuard } from '../src/editing/UnsavedChangesGuard.tsx';
import { createOfflineLayer } from '../src/offline/createOfflineLayer.ts';
import { OfflineLayerContext } from '../src/offline/useOfflineLayer.ts';
import { PhotoQuickAdd } from '../src/photos/PhotoQuickAdd.tsx';
import { PhotoSection } from '../src/photos/PhotoSection.tsx';
import { applyLanguageMode } from '../src/translations/languageMode.ts';
import { useTexts } from '../src/translations/useTexts.ts';
import { installFakeServer, target, user } from './photos/fakeServer.ts';
import { queuePhotos } from './photos/queuePhotos.ts';
import { useAppearance } from './useAppearance.ts';

/** Photos on a device that never gets to send them: ?theme=dark&language=ru */
function Photos() {
  const { t } = useTexts();
  useAppearance();

  return (
    <UnsavedChangesGuard>
      <main className="v-content">
        <section className="panel">
          <h2>{t('installationChecklist')}</h2>
          <ul className="rows">
            {(['CABLE', 'END_CAPS'] as const).map((code) => (
              <li key={code}>
                <label className="check">
                  <input type="checkbox" />
                  <span>{t(`checklist.${code}`)}</span>
                </label>
                <PhotoQuickAdd {...target} type="KVZ_CHECKLIST" code={code} onComment={() => {}} />
              </li>
            ))}
          </ul>
        </section>
        <PhotoSection {...target} user={user} defaultExpanded />
      </main>
    </UnsavedChangesGuard>
  );
}

installFakeServer();
const layer = createOfflineLayer({
  databaseFactory: indexedDB,
  databaseName: `photos-page-${crypto.randomUUID()}`,
  events: window,
  isVisible: () => !document.hidden,
  isOnline: () => false,
  tabStorage: sessionStorage,
  clock: {
    ...deviceClock,
    monotonic: () => performance.now(),
    startTimer: (milliseconds, action) => {
      const timer = setTimeout(action, milliseconds);
      return () => clearTimeout(timer);
    },
  },
  server: serverClient,
  applyLanguageMode,
});
await layer.createDeviceVault(user);
await queuePhotos(layer);

const root = document.getElementById('root');
const router = createBrowserRouter([{ path: '*', Component: Photos }]);
if (root) {
  createRoot(root).render(
    <QueryClientProvider client={new QueryClient()}>
      <OfflineLayerContext value={layer}>
        <RouterProvider router={router} />
      </OfflineLayerContext>
    </QueryClientProvider>,
  );
}
