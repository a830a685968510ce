import type { EntityKind } from '../../core/contracts/enumerations.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly kind: EntityKind;
  readonly id: string;
  /** How the object is called, where several stand on one page. */
  readonly label?: string;
  readonly canEdit?: boolean;
}

/** An object's own tools: its edit dialog, error reports and history. */
export function ObjectEditTools({ canEdit = false }: Props) {
  const { t } = useTexts();
  const tools = [t('editing.report'), t('editing.history')];
  return <ComingScreen title={(canEdit ? [t('edit'), ...tools] : tools).join(' · ')} />;
}
