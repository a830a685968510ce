import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { describeExpiry } from '../packages/describeExpiry.ts';
import { useOfflineData } from './useOfflineData.ts';

/** Explains why the device can't show data of a project: its copy has expired, or else the text `otherwise`. */
export function useMissingText(
  projectId: string | undefined,
  otherwise: TextKey = 'offlineNav.objectUnavailable',
): string {
  const { t } = useTexts();
  const { expired = [] } = useOfflineData();
  const copy = expired.find(({ project }) => project.id === projectId);
  return copy ? describeExpiry(copy) : t(otherwise);
}
