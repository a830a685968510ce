import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { type ComponentProps, createContext, type ReactNode, useContext } from 'react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { onTestFinished, vi } from 'vitest';
import type { PhotoContext, ServerPhoto } from '../core/contracts/workPhotos.ts';
import { renderForTest } from '../core/ui/renderForTest.ts';
import { DraftStoreProvider } from '../editing/forms/DraftStoreProvider.tsx';
import { UnsavedChangesGuard } from '../editing/forms/UnsavedChangesGuard.tsx';
import { OfflineDataContext } from '../offline/hooks/useOfflineData.ts';
import { OfflineLayerContext } from '../offline/hooks/useOfflineLayer.ts';
import type { StoredPackage } from '../offline/offlineTypes.ts';
import { CREW, createTestServer } from '../offline/testing/createTestServer.ts';
import { openTestWindow } from '../offline/testing/openTestWindow.ts';
import { PROJECT_ID, testId } from '../offline/testing/workFixtures.ts';
import { PhotoSection } from './PhotoSection.tsx';

export const target = { projectId: PROJECT_ID, objectId: testId('kvz1'), kind: 'Kvz' } as const;
export const cableScope = { type: 'KVZ_CHECKLIST', itemId: testId('cable'), code: 'CABLE' } as const;

/**
 * The server's answers about the photos of the object. A number is the HTTP status of a refusal. `gateway` is the
 * status with which a gateway refuses every request.
 */
export interface PhotoAnswers {
  context: PhotoContext | number;
  photos: ServerPhoto[] | number;
  gateway?: number;
}

type Props = Partial<ComponentProps<typeof PhotoSection>>;
const SectionProps = createContext<Props>({});

function Section() {
  return <PhotoSection {...target} user={CREW} defaultExpanded {...useContext(SectionProps)} />;
}

/**
 * Test helper: shows the photo section to a crew member with a real vault. Requests get the returned `answers`, but
 * nothing in the queue is delivered. The returned `show` changes the section's props.
 */
export async function renderPhotoSection(
  props: Props = {},
  beside?: ReactNode,
  packages: readonly StoredPackage[] = [],
) {
  const answers: PhotoAnswers = {
    context: { label: 'KVz 12A07', scopes: [{ scope: { type: 'GENERAL' } }, { scope: cableScope }] },
    photos: [],
  };
  vi.spyOn(window, 'fetch').mockImplementation(async (input) => answer(String(input), answers));
  const { layer, device, close } = openTestWindow(createTestServer(), crypto.randomUUID());
  device.isOnline = false;
  await layer.createDeviceVault(CREW);
  onTestFinished(() => {
    vi.restoreAllMocks();
    layer.close();
    close();
  });

  const queryClient = new QueryClient();
  const router = createMemoryRouter([
    {
      path: '*',
      element: (
        <UnsavedChangesGuard>
          <DraftStoreProvider>
            {beside}
            <Section />
          </DraftStoreProvider>
        </UnsavedChangesGuard>
      ),
    },
  ]);
  const surround = (shown: Props) => (
    <QueryClientProvider client={queryClient}>
      <OfflineLayerContext value={layer}>
        <OfflineDataContext value={{ localOnly: false, ready: true, packages, operations: [] }}>
          <SectionProps value={shown}>
            <RouterProvider router={router} />
          </SectionProps>
        </OfflineDataContext>
      </OfflineLayerContext>
    </QueryClientProvider>
  );
  const show = renderForTest(surround(props));
  return { layer, answers, queryClient, router, show: (next: Props) => show(surround(next)) };
}

function answer(url: string, { context, photos, gateway }: PhotoAnswers): Response {
  if (gateway) return new Response('<title>Gateway</title>', { status: gateway });
  if (url.includes('/context/')) return reply(context);
  if (!url.includes('/list/')) return reply(404);
  if (typeof photos === 'number') return reply(photos);
  const page = Number(new URL(url, window.location.href).searchParams.get('page'));
  return reply({ items: photos.slice(12 * (page - 1), 12 * page), total: photos.length, page, pageSize: 12 });
}

function reply(answered: object | number): Response {
  if (typeof answered === 'object') return Response.json(answered);
  return Response.json({ code: 'NOT_FOUND' }, { status: answered });
}
