import { serverWrite } from '../../../core/api/serverWrite.ts';
import { type MuffeCableWork, MuffeCableWorkInput } from '../../../core/contracts/muffe.ts';
import { DecimalField } from '../../../core/ui/DecimalField.tsx';
import { TextField } from '../../../core/ui/TextField.tsx';
import { useServerWrite } from '../../../editing/useServerWrite.ts';
import { useVersionedForm } from '../../../editing/useVersionedForm.ts';
import { VersionedForm } from '../../../editing/VersionedForm.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import { directionPath } from './directionPath.ts';

interface Props {
  readonly work: MuffeCableWork;
  readonly onDone: () => void;
}

/** What is known of a direction that has no cable of its own yet. */
export function DirectionDataForm({ work, onDone }: Props) {
  const { t } = useTexts();
  const write = useServerWrite('closure');
  const form = useVersionedForm({
    values: {
      cableLength: work.cableLength,
      mikrorohrverband: work.mikrorohrverband ?? '',
      bd: work.bd ?? '',
      technicalNotes: work.technicalNotes ?? '',
    },
    numbers: { cableLength: { min: 0, max: 10_000_000 } },
    version: work.version,
    contract: MuffeCableWorkInput,
    write,
    send: (body, then) =>
      write.mutate(serverWrite<MuffeCableWorkInput>('PATCH', directionPath(work), body), then),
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
        <textarea {...form.text('technicalNotes')} maxLength={1000} />
      </label>
    </VersionedForm>
  );
}
