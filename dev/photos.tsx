import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { createRoot } from 'react-dom/client';
import { createBrowserRouter, RouterProvider } from 'react-router';
import '../src/core/ui/tokens.css';
import '../src/core/ui/look.css';
import { UnsavedChangesGuard } from '../src/editing/forms/UnsavedChangesGuard.tsx';
import { OfflineLayerContext } from '../src/offline/hooks/useOfflineLayer.ts';
import { CREW, createTestServer } from '../src/offline/testing/createTestServer.ts';
import { openTestWindow } from '../src/offline/testing/openTestWindow.ts';
import { PhotoQuickAdd } from '../src/photos/PhotoQuickAdd.tsx';
import { PhotoSection } from '../src/photos/PhotoSection.tsx';
import { useTexts } from '../src/translations/useTexts.ts';
import { installFakeServer, target } from './photos/fakeServer.ts';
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
        <PhotoSection {...target} user={CREW} defaultExpanded />
      </main>
    </UnsavedChangesGuard>
  );
}

installFakeServer();
const { layer, device } = openTestWindow(createTestServer(), `photos-page-${crypto.randomUUID()}`);
device.isOnline = false;
await layer.createDeviceVault(CREW);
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
