import { KvzChecklistCode } from '../../core/contracts/enumerations.ts';
import type { KvzChecklistItem, KvzDetail } from '../../core/contracts/kvz.ts';
import { ChangedByLine } from '../../editing/ChangedByLine.tsx';
import { useNavigateToComments } from '../../editing/comments/useNavigateToComments.ts';
import { PhotoQuickAdd } from '../../photos/PhotoQuickAdd.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { KvzTick } from './KvzTick.tsx';
import type { KvzTicks } from './useKvzTicks.ts';

interface Props {
  readonly kvz: KvzDetail;
  readonly item: KvzChecklistItem;
  readonly ticks: KvzTicks;
  readonly onChange: () => void;
}

export function KvzChecklistRow({ kvz, item, ticks, onChange }: Props) {
  const { t, tFirst } = useTexts();
  const comment = useNavigateToComments('Kvz', kvz);
  const { code, translationKey } = item.item;
  const label = tFirst([translationKey]) ?? t(`checklist.${code}`);
  const isKnown = KvzChecklistCode.safeParse(code).success;
  return (
    <li onChange={onChange}>
      <KvzTick ticks={ticks} what={item} label={label} disabled={!isKnown}>
        <ChangedByLine person={item.updatedBy} date={item.updatedAt} />
      </KvzTick>
      {isKnown && (
        <PhotoQuickAdd
          projectId={kvz.projectId}
          objectId={kvz.id}
          kind="Kvz"
          type="KVZ_CHECKLIST"
          code={code}
          label={label}
          onComment={() => comment({ value: code, label })}
        />
      )}
    </li>
  );
}
