/** By these the families of models tell the messages of a conversation apart, and calls from texts. */
const marks =
  /<(?=[|｜][^\s<>]{1,40}>|[\w-]{1,40}\|>|\/?(?:start_of_turn|end_of_turn|tool_call|tool_response)>|function=|__media__>)|\[(?=\/?(?:INST|SYSTEM_PROMPT|AVAILABLE_TOOLS|TOOL_CALLS|TOOL_RESULTS|TOOL_CONTENT|CALL_ID|ARGS|THINK)\])/g

/**
 * A file or a web page may hold such marks. There the model would take its message for over, and the rest of the
 * text for what the person says or for a call. With a space in them they are a text like any other.
 */
export const withoutControlMarks = (text: string): string => text.replace(marks, '$& ')
