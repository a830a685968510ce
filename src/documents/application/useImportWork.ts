import { useIsMutating, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import {
  type APPLICATION_FILTERS,
  type ApplicationKind,
  type ApplicationPreview,
  ImportApplication,
} from '../../core/contracts/importApplication.ts';
import { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import { useReason } from '../../editing/reason/useReason.ts';
import type { SeenItem } from './changeItems.ts';
import { type ImportStep, isStepOpen, sectionOf } from './importSteps.ts';

/**
 * The `name` of all writes on the import screen, so that each one disables the buttons for the others. Only writes
 * whose first argument of `useServerWrite` differs must pass it.
 */
export const WRITE_NAME = 'importApplication';

const beginning = {
  step: 1 as ImportStep,
  page: 1,
  kind: '' as ApplicationKind | '',
  preview: null as ApplicationPreview | null,
  isAcknowledged: false,
};

export type ImportWork = ReturnType<typeof useImportWork>;

/**
 * The state of the import screen: the open import, the current step with its page and filters, and the open item.
 */
export function useImportWork(projectId: string) {
  const [applicationId, setApplicationId] = useState<string>();
  const [place, setPlace] = useState(beginning);
  const [filter, setFilter] = useState<(typeof APPLICATION_FILTERS)[number]>('ALL');
  const reason = useReason(`import-application/${projectId}`);
  const [reviewed, setReviewed] = useState<SeenItem | null>(null);
  const [names, setNames] = useState<Readonly<Record<string, string>>>({});
  const isWriting = useIsMutating({ mutationKey: [WRITE_NAME] }) > 0;

  const { step, page, kind } = place;
  const path = apiPath`/projects/${projectId}/import-applications/${applicationId ?? 'none'}`;
  const pagePath = withQuery(path, {
    page,
    status: filter,
    section: sectionOf(step),
    objectType: kind || undefined,
  });
  const shown = readQuery(queryKeys.importApplication(projectId, pagePath), pagePath, ImportApplication, {
    timeoutMs: LONG_REQUEST_TIMEOUT_MS,
  });
  const query = useQuery({
    ...shown,
    // Keeps the previous page visible while the next one is loading, unless it belongs to another import.
    placeholderData: (last, lastQuery) =>
      String(lastQuery?.queryKey[2]).startsWith(`${path}?`) ? last : undefined,
    enabled: applicationId !== undefined,
  });
  const data = applicationId === undefined ? undefined : query.data;
  const change = (next: Partial<typeof beginning>) => setPlace((last) => ({ ...last, ...next }));
  const forms = useGuardedPart();
  /** Runs a step that closes the open form. If the form contains unsaved input, the user is asked first. */
  const leaveForm = (step: () => void) =>
    forms.askBefore(() => {
      setReviewed(null);
      step();
    });

  return {
    projectId,
    applicationId,
    /** Path of the open import. */
    path,
    /** The query for the page that is currently shown. */
    shown,
    query,
    data,
    ...place,
    filter,
    reason,
    reviewed,
    names: { choices: data?.choices ?? [], existing: names },
    isWriting,
    reportForm: forms.report,
    canOpen: (next: ImportStep) =>
      isStepOpen(next, { application: data?.application, preview: place.preview }),
    open: (id: string) =>
      leaveForm(() => {
        setApplicationId(id);
        setPlace({ ...beginning, step: 2 });
      }),
    goTo: (next: ImportStep) => leaveForm(() => change({ step: next, page: 1, kind: '' })),
    turnTo: (next: number) => leaveForm(() => change({ page: next })),
    showKind: (next: ApplicationKind | '') => leaveForm(() => change({ kind: next, page: 1 })),
    showFilter: (next: typeof filter) =>
      leaveForm(() => {
        setFilter(next);
        change({ page: 1 });
      }),
    showPreview: (preview: ApplicationPreview) => setPlace({ ...beginning, step: 4, preview }),
    /** Must be called before each change of the import, which makes the preview invalid. */
    dropPreview: () => change({ preview: null, isAcknowledged: false }),
    acknowledge: (isAcknowledged: boolean) => change({ isAcknowledged }),
    /**
     * Opens an item, or closes the open one if null. `then` runs afterwards, unless the user keeps unsaved input.
     */
    review: (seen: SeenItem | null, then?: () => void) =>
      leaveForm(() => {
        setReviewed(seen);
        then?.();
      }),
    endReview: () => setReviewed(null),
    rememberName: (reference: string, name: string) =>
      setNames((last) => (last[reference] === name ? last : { ...last, [reference]: name })),
  };
}
