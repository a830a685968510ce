import { searchChange } from '../../../core/api/findWritten.ts';
import { serverWrite } from '../../../core/api/serverWrite.ts';
import { type MuffeCableWork, MuffeCableWorkInput } from '../../../core/contracts/muffe.ts';
import { DecimalField } from '../../../core/ui/DecimalField.tsx';
import { TextArea } from '../../../core/ui/TextArea.tsx';
import { TextField } from '../../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { muffeWorksQuery } from '../useMuffeWorks.ts';
import { dataDraftKey } from './directionDrafts.ts';
import { directionPath } from './directionPath.ts';

interface Props {
  readonly work: MuffeCableWork;
  /** The page of the list that contains the direction. */
  readonly page: number;
  readonly onDone: () => void;
}

/** Edits the data of a direction for which no cable is recorded yet. */
export function DirectionDataForm({ work, page, onDone }: Props) {
  const { t } = useTexts();
  const write = useServerWrite('closure');
  const form = useVersionedForm({
    values: {
      cableLength: work.cableLength,
      mikrorohrverband: work.mikrorohrverband ?? '',
      bd: work.bd ?? '',
      technicalNotes: work.technicalNotes ?? '',
    },
    numbers: { cableLength: { min: 0, max: 10_000_000, inMetres: true } },
    version: work.version,
    contract: MuffeCableWorkInput,
    keptAs: dataDraftKey(work),
    write,
    send(body, then) {
      const list = muffeWorksQuery({ projectId: work.projectId, id: work.muffeId }, page);
      const outcome = searchChange(list, ({ items }) => items.find(({ id }) => id === work.id));
      write.mutate(serverWrite<MuffeCableWorkInput>('PATCH', directionPath(work), body, outcome), then);
    },
    onSaved: onDone,
  });
  return (
    <VersionedForm form={form} onCancel={onDone}>
      <DecimalField label={t('cableLength')} {...form.number('cableLength')} />
      <TextField
        label={t('network.mikrorohrverband')}
        hint={t('network.mikrorohrHint')}
        {...form.text('mikrorohrverband')}
        maxLength={200}
      />
      <TextField label={t('network.bd')} {...form.text('bd')} maxLength={100} />
      <label>
        {t('network.technicalNotes')}
        <TextArea {...form.text('technicalNotes')} maxLength={1000} />
      </label>
    </VersionedForm>
  );
}
