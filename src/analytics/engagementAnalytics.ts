// not built yet: the events of what a user does with a talk or a topic.
export const screenView = (_event: object): Promise<void> => Promise.resolve();
export const handleTopic = (_event: object): Promise<void> => Promise.resolve();
