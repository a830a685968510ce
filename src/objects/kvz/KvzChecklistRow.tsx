import { useNavigate } from 'react-router';
import type { KvzChecklistItem, KvzDetail } from '../../core/contracts/kvz.ts';
import { ChangedByLine } from '../../editing/ChangedByLine.tsx';
import { useSectionLinks } from '../../editing/useSectionLinks.ts';
import { PhotoQuickAdd } from '../../photos/PhotoQuickAdd.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { KvzSection } from './kvzSections.ts';
import type { KvzTicks } from './useKvzTicks.ts';

interface Props {
  readonly kvz: KvzDetail;
  readonly item: KvzChecklistItem;
  readonly ticks: KvzTicks;
}

export function KvzChecklistRow({ kvz, item, ticks }: Props) {
  const { t, tFirst } = useTexts();
  const navigate = useNavigate();
  const linkTo = useSectionLinks<KvzSection>('Kvz', kvz);
  const { code, translationKey } = item.item;
  return (
    <li>
      <label className="check">
        <input
          type="checkbox"
          checked={ticks.isTicked(item)}
          disabled={ticks.isBusy}
          onChange={({ target }) => ticks.tick(item, target.checked)}
        />
        <span>
          {tFirst([translationKey]) ?? t(`checklist.${code}`)}
          <ChangedByLine person={item.updatedBy} date={item.updatedAt} />
        </span>
      </label>
      <PhotoQuickAdd
        projectId={kvz.projectId}
        objectId={kvz.id}
        kind="Kvz"
        type="KVZ_CHECKLIST"
        code={code}
        onComment={() => navigate(linkTo('comments', { scope: code }))}
      />
    </li>
  );
}
