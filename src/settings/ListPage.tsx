import { useMemo } from 'react';
import { ListInner, type ListInnerProps, type ListItemData } from '@/ui/ListInner/ListInner';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { ScreenHeader } from './ScreenHeader';

interface Props<T extends ListItemData> extends ListInnerProps<T> {
  readonly title: string;
  readonly subtitle?: string;
  /** The page's test identifier, and its name in reports. */
  readonly name: string;
}

const itemProps = { insetHorizontal: GUTTER_HORIZONTAL };

/** A page of the settings that is one list under its title. */
export function ListPage<T extends ListItemData>({ title, subtitle, name, ...list }: Props<T>) {
  const header = useMemo(() => <ScreenHeader title={title} subtitle={subtitle} />, [title, subtitle]);
  return (
    <ScreenTemplate testID={name}>
      <ListInner<T> itemProps={itemProps} ListHeaderComponent={header} {...list} />
    </ScreenTemplate>
  );
}
