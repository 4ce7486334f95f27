/*
 * Lists the topics a user can follow, ticks the chosen ones and changes the choice on each press.
 * The user store holds the selection; a sync object made for this page is restarted after each
 * change and flushed when the page goes away.
 */
import { useEffect, useState } from 'react';
import { getSupertopicLabel } from '@/account/onboarding/supertopicLabel';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { SAILTHRU_SUPERTOPICS_LABELS } from '@/core/topics';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { ListItemData } from '@/ui/ListInner/ListInner';
import { createInterestsSync } from './interestsSync';
import { ListPage } from './ListPage';

/**
 * The keys of the label table are the topic ids, and the table doesn't change with the user, so
 * they are read once.
 */
const TOPIC_IDS = Object.keys(SAILTHRU_SUPERTOPICS_LABELS);

/** What the user wants to hear about. */
export function UserTopicsWithSettings() {
  const t = useTranslate();
  const topics = useUserStore((user) => user.topics);
  // The factory is passed, not called, so React runs it once per mount and later renders share the
  // same sync object.
  const [sync] = useState(createInterestsSync);
  // The effect does nothing at mount; it returns flush as its cleanup, which runs on unmount. It
  // is passed on its own, so it must not depend on `this`.
  useEffect(() => sync.flush, [sync]);

  // A fresh array on each render, which is why sorting it in place below disturbs nothing shared.
  // A topic without a label shows its id.
  const rows = TOPIC_IDS.map((id) => ({
    id,
    value: id,
    label: getSupertopicLabel(id) ?? id,
    testID: `Interest_${id}`,
  }));
  // The new state is the opposite of the one on screen: with topics ["a"], pressing a passes false
  // and pressing b passes true.
  const choose = ({ id }: ListItemData) => {
    void Analytics.logEvent('interests_topics_updates');
    void useUserStore.getState().handleTopic(String(id), !topics.includes(String(id)));
    sync.restart();
  };
  return (
    <ListPage
      name="Settings_UserInterests"
      title={t('interests.topics')}
      data={rows.sort((a, b) => a.label.localeCompare(b.label))}
      isCheck
      selectionMode="multiple"
      activeItems={topics}
      onPress={choose}
    />
  );
}
