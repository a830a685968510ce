import { IMPORT_ENTRY_KINDS } from '../../core/contracts/enumerations.ts';
import { FilterSelect } from '../../core/ui/FilterSelect.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly value: string;
  readonly onChange: (kind: string) => void;
}

export function EntryKindFilter({ value, onChange }: Props) {
  const { t } = useTexts();
  const options = IMPORT_ENTRY_KINDS.map((kind) => ({ value: kind, label: t(`editing.objects.${kind}`) }));
  return (
    <FilterSelect label={t('documents.objectType')} value={value} onChange={onChange} options={options} />
  );
}
